namespace Tirro.Model;

/// Whether the search bar shows.
public enum SearchPanelMode
{
    Hidden,
    Minimized,
}

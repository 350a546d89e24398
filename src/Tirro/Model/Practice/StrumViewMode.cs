namespace Tirro.Model;

/// Where the strumming page was opened from.
public enum StrumViewMode
{
    Practice,
    Karaoke,
    Unset,
}

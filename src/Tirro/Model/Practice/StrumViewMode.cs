namespace Tirro.Model;

/// <summary>Where the strumming page was opened from.</summary>
public enum StrumViewMode
{
    Practice,
    Karaoke,
    Unset,
}

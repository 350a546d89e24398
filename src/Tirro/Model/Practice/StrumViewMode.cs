namespace Tirro.Model;

/// <summary>Where the strumming page was opened from.</summary>
public enum StrumViewMode
{
    Practice,
    /// <summary>The page of a song.</summary>
    Karaoke,
    /// <summary>The page isn't open yet.</summary>
    Unset,
}

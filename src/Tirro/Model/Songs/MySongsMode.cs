namespace Tirro.Model;

/// <summary>Which list the page with the learner's own songs shows.</summary>
public enum MySongsMode
{
    Favourites,
    PlayHistory,
    Undefined,
}

namespace Tirro.Model;

/// <summary>Which of the two lists shows.</summary>
public enum MySongsMode
{
    Favourites,
    PlayHistory,
    Undefined,
}

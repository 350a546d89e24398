namespace Tirro.Model;

/// Which of the two lists shows.
public enum MySongsMode
{
    Favourites,
    PlayHistory,
    Undefined,
}

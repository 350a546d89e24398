namespace Tirro.Model;

public enum SortingMode
{
    Relevance,
    Favorite,
    Genre,
    Artist,
    Song,
    RecentlyAdded,
}

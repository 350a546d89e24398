namespace Tirro.Model;

/// <summary>The order in which a page lists songs.</summary>
public enum SortingMode
{
    Relevance,
    Favorite,
    Genre,
    Artist,
    Song,
    RecentlyAdded,
}

/*
 * Keeps its own copy of the order and direction, read from the page once, on construction. A tap
 * changes that copy, sends both values to the page as a new search, and then rebuilds the
 * direction link.
 */
using Tirro.Model;
using Tirro.UI;

namespace Tirro.Songs;

/// <summary>The buttons with which the learner chooses how songs are sorted.</summary>
internal sealed class PlayPageSort
{
    private static readonly SortingMode[] Orders =
    [
        SortingMode.Relevance, SortingMode.Favorite, SortingMode.Genre, SortingMode.Song, SortingMode.Artist,
        SortingMode.RecentlyAdded,
    ];

    private readonly PlayPageViewContent _page;
    private readonly SceneObject _directionButton = new("Sort direction") { Anchored.Right(0, 120, 32) };
    private SortingMode _order;
    private bool _isReversed;

    public PlayPageSort(PlayPageViewContent page)
    {
        _page = page;
        _order = page.PlayPage.SortingMode;
        // Null, as left by clearing the settings, counts as not reversed.
        _isReversed = page.PlayPage.SortReverse == "True";
        Object = Choices.Card(
            "Order", [.. Orders.Select(NameOf)], Array.IndexOf(Orders, _order), index => SetSortingMode(Orders[index]));
        ShowDirection();
    }

    public SceneObject Object { get; }

    public static string NameOf(SortingMode order) => order switch
    {
        SortingMode.Favorite => "Favourites",
        SortingMode.RecentlyAdded => "Recently added",
        _ => order.ToString(),
    };

    private void SetSortingMode(SortingMode mode)
    {
        // The direction carries over: after "Z to A" on Song, choosing Artist sends Artist still
        // reversed.
        _order = mode;
        _page.SetSortingMode(_order, _isReversed);
        ShowDirection();
    }

    private void ToggleReverseAlphaSort()
    {
        _isReversed = !_isReversed;
        _page.SetSortingMode(_order, _isReversed);
        ShowDirection();
    }

    /// <summary>Shows the button that reverses the order, for orders by name only.</summary>
    private void ShowDirection()
    {
        _directionButton.DestroyChildren();
        if (_order is not (SortingMode.Genre or SortingMode.Song or SortingMode.Artist))
            return;
        // Finds the chosen row by its label, so the card must be built first, from the same NameOf
        // texts: RecentlyAdded is "Recently added", Song stays "Song".
        _directionButton.SetParent(Object.Find(NameOf(_order)));
        _directionButton.Add(
            Buttons.Link(_isReversed ? "Z to A" : "A to Z", ToggleReverseAlphaSort, RectNode.Fill(), "sort"));
    }
}

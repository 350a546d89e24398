using Tirro.UI;

namespace Tirro.Songs;

/// <summary>Builds the buttons with which the learner filters songs by genre.</summary>
internal static class GenreFilter
{
    public static IEnumerable<SceneObject> Build(PlayPageViewContent page, float width)
    {
        string[] selected = [.. page.PlayPage.Tags ?? []];
        return Chips.Rows(width, page.Genres.OrderBy(static genre => genre.Key).Select(genre =>
            (genre.Value, Chips.Choice(
                genre.Value, selected.Contains(genre.Key), isOn => page.ToggleGenre(genre.Key, isOn)))));
    }
}

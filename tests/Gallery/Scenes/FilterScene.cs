/*
 * Opens a filter sheet over the kit scene as soon as the scene starts. Build supplies the
 * background, the popup layer and an Opening behaviour, which passes Content to SheetFrame.
 * Content receives the sheet so that its Clear and main buttons can dismiss it. The choices
 * themselves have empty callbacks and change nothing else.
 */
namespace Gallery;

/// <summary>A high sheet with all types of options.</summary>
public static class FilterScene
{
    private static readonly string[] Orders = ["Relevance", "Favourites", "Genre", "Song", "Artist", "Recently added"];

    public static SceneObject Build() => new("Filter") { KitScene.Build(), PopupLayer.Build(), new Opening() };

    private static IEnumerable<SceneObject> Content(Dismissible sheet) =>
    [
        Sections.Title("Filter and sort", "Clear", sheet.Dismiss),
        Sections.Heading("Genre"),
        Line("Folk", "Pop", "Country", "Blues"), Line("Rock", "Reggae", "Children", "Holiday"),
        Sections.Heading("Vocals"),
        Segments.Build(
            ["All", "Vocals", "No vocals"], 1, static _ => { }, Anchored.Middle(372, 48), style: Segments.Style.Strong),
        Sections.Heading("Sort by"), Choices.Card("Order", Orders, 3, static _ => { }),
        Buttons.Primary("Show 126 songs", sheet.Dismiss),
    ];

    /// <summary>
    /// Takes one row of genres and gives it the height of a chip. "Folk" is the only one that
    /// starts chosen.
    /// </summary>
    private static SceneObject Line(params string[] genres) => new SceneObject("Genres")
    {
        new LayoutElement { Preferred = new(-1, Chips.Height) }, new HorizontalGroup { Spacing = 8 },
    }.With(genres.Select(static genre => Chips.Choice(genre, genre == "Folk", static _ => { })));

    private sealed class Opening : Behaviour
    {
        /// <summary>
        /// Waits for the start step, when Build has already put the popup layer in the tree.
        /// </summary>
        protected override void StartStep() => SheetFrame.Show("Filter", Content);
    }
}

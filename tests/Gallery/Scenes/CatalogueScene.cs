/*
 * Feeds a browser list with generated JSON for a heading and a thousand song cards. Build creates
 * the list and hands its browser to Page, which connects the data in its first step and passes
 * itself as the context for the cards. Requests end in one shared label: addresses come through
 * the router and card actions through TriggerAction.
 */
using Orvo.Remoting.Storage;
using Tirro.Model;
using Tirro.Shell;
using Tirro.Songs;
using static Tirro.UI.Parts;

namespace Gallery;

/// <summary>A thousand songs as cards, of which only those near the screen exist. The last line shows the requests of
/// the cards.</summary>
public static class CatalogueScene
{
    /// <summary>
    /// Six songs are repeated to fill the list, with long and short titles, two to five chords, and
    /// some marked as new.
    /// </summary>
    private static readonly (string Title, string Artist, string Genre, string[] Chords, bool IsNew)[] Songs =
    [
        ("Lantern Bay", "Mira Holt", "Folk", ["C", "Am", "F", "G"], false),
        ("Row, Row, Row Your Boat", "Traditional", "Children", ["C", "F"], false),
        ("Skip to My Lou", "Traditional", "Traditional", ["C", "G7", "F"], true),
        ("Harbour Lights at Home", "The Tall Pines", "Jazz", ["C", "F", "G", "Am", "Dm"], false),
        ("Drunken Sailor", "Traditional", "Folk", ["Am", "C", "G"], false),
        ("Slow Bicycle", "June Marlow", "Love", ["C", "Em", "F"], true),
    ];

    public static SceneObject Build()
    {
        // The names "song" and "heading" are the values that the data carries as "type", so a
        // rename has to be made in both places.
        var list = CardList.Build(
            [
                new("song", SongCardRenderer.Build, SongCardRenderer.Height, IsColumnItem: true),
                new("heading", HeadingRenderer.Build, HeadingRenderer.Height),
            ],
            Anchored.Inside(0, 170, 0, 48), out var browser);
        var told = Label("", "Title 2", align: HorizontalAlignment.Center, vertical: VerticalAlignment.Middle);
        // The router only writes the address into the label, so a click on a card leaves this
        // scene open.
        DelegateRouter router = new() { OnDispatch = { address => told.Text = $"Opens {address}" } };
        return new("Catalogue")
        {
            new Canvas { ReferenceSize = new(412, 892) }, PageFrame.Background(), new TirroModelOwner(),
            // A second instance removes its object.
            new SceneObject("Last") { new EngineLast() },
            Fields.Search("Songs, artists, chords", static _ => { }, Anchored.TopLeft(20, 14, 320, Fields.Height)),
            new ChordFilter(static _ => { }).Object, list, new Page { Browser = browser, Told = told },
            new SceneObject("Router") { router, new RouterSingleton { InternalRouter = router } },
            new SceneObject("Told") { Anchored.Bottom(48), told },
        };
    }

    private static JsonNode Card(int number)
    {
        // The remainder repeats the songs while the id stays unique: number 7 takes song 1, "Row,
        // Row, Row Your Boat", with id "7" and link "song-7". Chords become an object with the
        // chord names as keys and 1 as each value.
        var song = Songs[number % Songs.Length];
        return JsonNode.Object(
            ("type", "song"), ("id", $"{number}"), ("link", $"song-{number}"),
            ("title", song.Title), ("subtitle", song.Artist),
            ("genre", song.Genre), ("tags", JsonNode.Array(song.IsNew ? ["new"] : [])),
            ("chords", song.Chords.Select(static chord => KeyValuePair.Create(chord, 1)).ToJsonObject()));
    }

    /// <summary>
    /// Has to be in the scene, as its StartStep is what fills the list.
    /// </summary>
    private sealed class Page : Behaviour, IFavouriteContext, ICardActionContext
    {
        public required ContentBrowserMixin Browser { get; init; }

        public required TextLabel Told { get; init; }

        /// <summary>
        /// A card that asks for assets gets an exception here instead of an empty picture.
        /// </summary>
        public IAssetProvider Assets => throw new InvalidOperationException("These cards load nothing.");

        public bool Animated { get; set; }

        /// <summary>
        /// Starts empty and is held in memory by this page, so favourites begin afresh whenever the
        /// scene is built.
        /// </summary>
        public IMutableObservable<IAssocable<string, DateTime>> Favourites { get; } =
            new Observable<IAssocable<string, DateTime>>(PersistentTrie<string, DateTime>.Empty());

        public void TriggerAction(string cardId, object parameters) => Told.Text = $"{parameters} of song {cardId}";

        protected override void StartStep()
        {
            // The heading's text is fixed and does not follow the number of cards below.
            var heading = JsonNode.Object(("type", "heading"), ("content", "1,000 songs"));
            var page = JsonNode.Object(
                ("content", JsonNode.Array([heading, .. Enumerable.Range(0, 1000).Select(Card)])));
            // The heading comes first, followed by cards 0 to 999, so the list has 1,001 entries.
            Browser.Connect(new Observable<IContentData>(new BrowserPageData(page)), this);
        }
    }
}

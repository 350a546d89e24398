using Orvo.UI;
using Orvo.UI.Visual;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Practice;

/// The chord library, put together.
internal static class ChordLibraryPage
{
    public const string Address = "chordlibrary/";

    private const float Height = 746;
    private const float HeightWithVideos = 804;
    private const float TileHeight = 44;

    public static PageEntry Entry { get; } =
        new(Address.TrimEnd('/'), "Chord library", Build) { MenuIcon = "chord-grid" };

    private static SceneObject Build() => Build(new(Address));

    public static SceneObject Build(ChordLibraryPageSceneData sceneData)
    {
        SceneObject page = new("Chord library") { RectNode.Fill() };
        page.Add(new ChordLibraryPageView
        {
            SceneData = sceneData,
            ViewContainer = new()
            {
                Content = () => Content(sceneData.HasVideos), ContentParent = page,
                VisibilityMode = VisibilityAndActiveStatus.ShowWhenEnabled,
            },
        });
        return page;
    }

    private static SceneObject Content(bool hasVideos)
    {
        ChordLibraryPageViewContent? content = null;
        ChordSelectionButton[] roots =
        [
            .. OfferedChords.Roots.Select(
                names => ChordSelectionButtons.Root(names, () => content?.ResetChordLibrarySelectionTo(names[0]))),
        ];
        var type = ChordSelectionButtons.Kind("Type", () => content?.SelectType());
        var beginner = ChordSelectionButtons.Kind("Beginner", () => content?.SelectBeginnerChords());
        var favourites = ChordSelectionButtons.Kind("Favourites", () => content?.SelectFavourites(), "heart");
        ChordDropdown dropdown =
            new(Place.Top(52, 160, PageFrame.Margin), chord => content?.SelectedChord.Swap(_ => chord));
        ChordList list = new();
        ChordCard card = new(() => content);
        var states = States(state => content?.ShowState((ChordLibraryState)state));
        var room = Place.Top(hasVideos ? HeightWithVideos : Height);
        ScrollView scroll = new() { Content = room };
        content = new()
        {
            RootButtons = roots, TypeButton = type, BeginnerButton = beginner, FavouritesButton = favourites,
            Dropdown = dropdown, ListTitle = list.Title, ListParent = list.Parent, ListScroll = list.Scroll,
            ListButton = ChordSelectionButtons.Listed, Portrait = [dropdown.Object], Landscape = [list.Object],
            PageScroll = scroll, Card = card, States = states.Require<MultiToggle>(),
        };
        return new("Content")
        {
            RectNode.Fill(), content, PageFrame.Ground(), PageFrame.TitleBar("Chord library", RouterSingleton.GoBack),
            Buttons.Icon("settings", ChordLibrarySettings.Show, Place.TopRight(8, 8, 44, 44), "text-primary"),
            new SceneObject("Scroll")
            {
                Place.Inside(0, PageFrame.TitleHeight, 0, 0), new Mask { Around = 4 }, scroll,
                new SceneObject("Room")
                {
                    room, Screens.Places(room, RectNode.Fill()), Kinds(type, beginner, favourites), Roots(roots),
                    card.Object, list.Object, states, dropdown.Object,
                },
            },
        };
    }

    private static SceneObject States(Action<int> chosen)
    {
        var upright = Place.Top(Segments.Height, 744, PageFrame.Margin);
        return Segments.Build(["Diagram", "Video"], 0, chosen, upright, ["chord-grid", "video"]).With(Screens.Places(
            upright, Place.At(32, 212, 300, Segments.Height), Place.At(32, 212, 372, Segments.Height)));
    }

    private static SceneObject Kinds(params IEnumerable<ChordSelectionButton> kinds)
    {
        var place = Place.At(PageFrame.Margin, 0, 372, Chips.Height);
        return new SceneObject("Kinds")
        {
            place, Screens.Places(place, Place.At(32, 0, 300, Chips.Height), Place.At(32, 0, 372, Chips.Height)),
            new HorizontalGroup { Spacing = 8, Alignment = new(0, 0.5f) },
        }.With(kinds.Select(static kind => kind.Object));
    }

    private static SceneObject Roots(IEnumerable<ChordSelectionButton> roots)
    {
        var place = Place.At(PageFrame.Margin, 50, 372, 2 * TileHeight + 8);
        return new SceneObject("Roots")
        {
            place, Screens.Places(place, Place.At(32, 50, 300, 3 * TileHeight + 16), Place.At(32, 50, 372, 200)),
            new GridGroup(),
            new UIComponentGridLayoutGroupModifier
            {
                LayoutElementConfigs =
                [
                    new(LayoutType.Any, Grid(6, 372)), new(LayoutType.PhoneLandscapeAny, Grid(4, 300)),
                    new(LayoutType.TabletAny, Grid(4, 372)),
                ],
            },
        }.With(roots.Select(static root => root.Object));
    }

    private static GridGroup Grid(int columns, float width) => new()
    {
        Columns = columns, Spacing = new(8), CellSize = new((width - 8 * (columns - 1)) / columns, TileHeight),
    };
}

using Orvo.UI;
using Tirro.UI;

namespace Tirro.Practice;

/// One chord: its name, its diagram, its sound, and whether the learner keeps it.
public sealed class ChordCard
{
    private const float RoundSize = 44;

    public ChordCard(Func<ChordLibraryPageViewContent?> content)
    {
        var ball = ChordBalls.Build(Place.At(16, 16, 60, 60));
        Fretboard = Fretboards.Build(FretboardMeasures.Library, withNames: true, ball);
        Fretboard.Object.Add(new FillScaled());
        Favourite = Heart("heart", "text-secondary", () => content()?.AddFavouriteChord());
        Unfavourite = Heart("heart-filled", "action-primary", () => content()?.RemoveFavouriteChord());
        Hear = Round("volume", 74, () => content()?.Hear());
        Rotate = Round("rotate", 20, () => content()?.ToggleChordDiagramRotation());
        NoChord = Message("No diagram", "This chord has no diagram in your tuning yet.");
        NoVideo = Message("No video", "Nobody has filmed this chord in your tuning yet.");
        NoFavourites = Message("No favourites yet", "Tap the heart beside a chord to find it here.");
        OneFavourite = Parts.Text(
            "Tap more hearts to fill this list.", "Caption 1", Place.Bottom(20, 8, 64),
            align: HorizontalAlignment.Center);
        var room = Place.Inside(16, 97, 16, 33);
        var (screen, wide) = (Place.Top(200, 140, 16), Place.Inside(16, 84, 16, 16));
        Video = new();
        Video.Object.Add(screen);
        Video.Object.Add(Screens.Places(screen, wide, Place.Top(246, 130, 24)));
        Diagram = new("Diagram")
        {
            room, Screens.Places(room, Place.Inside(16, 84, 70, 30), Place.Inside(64, 110, 64, 40)), Fretboard,
        };
        Chord = new("Chord")
        {
            ball, new SceneObject("Name") { Place.Inside(90, 20, 62, 0), Name },
            new SceneObject("Advice") { Place.Inside(90, 52, 62, 0), Advice }, Favourite, Unfavourite,
            Diagram, NoChord, Hear, Rotate, Video.Object, NoVideo, OneFavourite, Strum,
        };
        var place = Place.Top(504, 226, PageFrame.Margin);
        Object = Cards.Card("Card", place)
            .With(Screens.Places(place, Place.Inside(514, 0, 32, 16), Place.Inside(672, 0, 32, 24)))
            .With(Chord, NoFavourites);
    }

    public SceneObject Object { get; }

    /// All but the words that stand here while there is no chord.
    public SceneObject Chord { get; }

    public TirroFretboard Fretboard { get; }

    /// Around the fretboard.
    public SceneObject Diagram { get; }

    public VideoFrame Video { get; }

    public TextLabel Name { get; } = Parts.Label("", "Heading 2");

    public TextLabel Advice { get; } = Parts.Label("", "Caption 1");

    public SceneObject Favourite { get; }

    /// Covers the other heart.
    public SceneObject Unfavourite { get; }

    public SceneObject Hear { get; }
    public SceneObject Rotate { get; }
    public SceneObject NoChord { get; }
    public SceneObject NoVideo { get; }
    public SceneObject NoFavourites { get; }
    public SceneObject OneFavourite { get; }

    public ChordStrum Strum { get; } = new();

    private static SceneObject Heart(string icon, string colour, Action clicked) =>
        Buttons.Icon(icon, clicked, Place.TopRight(14, 24, RoundSize, RoundSize), colour);

    private static SceneObject Round(string icon, float bottom, Action clicked) => Buttons.Round(
        icon, clicked, new()
        {
            Anchor = new(1, 0), Pivot = new(1, 0), Position = new(-14, bottom), SizeDelta = new(RoundSize, RoundSize),
        },
        ground: "surface-sunken");

    private static SceneObject Message(string title, string more) => new(title, active: false)
    {
        Place.Middle(260, 80), new VerticalGroup { Spacing = 6, ForceExpand = (true, false) },
        new SceneObject("Title") { Parts.Label(title, "Title 1", align: HorizontalAlignment.Center) },
        new SceneObject("More") { Parts.Label(more, "Body 1", align: HorizontalAlignment.Center) },
    };
}

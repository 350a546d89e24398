/*
 * Builds a panel of tips and a small bubble for the tuner page, and controls when they come and
 * go. The constructor lays the same tips out twice, in a single column and in two, and hands both
 * layouts to _info, through which the panel is toggled. The close button and the bubble both call
 * Toggle, which also dismisses the bubble. Otherwise the bubble goes by itself, when the routine
 * started by ShowBubble has waited long enough.
 */
using Orvo.Music.Instrument;
using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Tuner;

/// <summary>The panel with tips for strings that are hard to tune, and the bubble that points to its button.</summary>
internal sealed class TunerHelp
{
    private const float BubbleSeconds = 4;
    private const float MaxButtonWidth = 340;

    /// <summary>
    /// The order counts: the single column shows the tips from top to bottom, while BuildPairs puts
    /// the first two on the left and the later ones on the right. A fifth tip would make the right
    /// column three rows long.
    /// </summary>
    private static readonly Tip[] Tips =
    [
        new("volume", "One string at a time", "Pluck it with your thumb and let it ring. Keep a hand on the others."),
        new("tuner", "Turn slowly", "A tighter string sounds higher. Half a turn can be a whole tone."),
        new("replay", "Too high? Go below", "Loosen the string a little more, then come up again. That lasts longer."),
        new("clock", "New strings stretch", "Tune them often in the first days. That is normal, and it gets better."),
    ];

    private readonly AnimateTutorialInfo _info;
    private readonly SimpleAnimator _bubbleAnimator;

    public TunerHelp()
    {
        var upright = Anchored.Top(474, 64, 12);
        // The same two objects go to _info and into the panel below. A fresh copy in either place
        // would leave _info working on a layout that isn't on the panel.
        var (list, pairs) = (BuildColumn("Upright", 0, 1, Tips), BuildPairs());
        Group background = new();
        _info = new() { Background = background, PortraitContent = list, LandscapeContent = pairs };
        Panel = new("Help panel", active: false)
        {
            upright, Responsive.Layouts(upright, Anchored.Top(292, 64, 24)), background, _info,
            new RoundedImage { Radius = 28, Shadow = Theme.Elevation("3") },
            Parts.Text("Good to know", "Heading 2", Anchored.TopLeft(24, 22, 240, 32)),
            Buttons.Round("close", Toggle, Anchored.TopRight(16, 16, 40, 40), "grey/700", "surface-sunken"),
            list, pairs,
            Buttons.Secondary(
                "Watch how it's done", ShowTuningVideo, Anchored.Bottom(Buttons.CardHeight, 12, 24), "play")
                .With(new MaxFormWidth { MaxWidth = MaxButtonWidth, Margin = 24 }),
        };
        Bubble = BuildBubble();
        _bubbleAnimator = Bubble.Fade(0.3f, 0.15f);
    }

    public SceneObject Panel { get; }

    public SceneObject Bubble { get; }

    public void Toggle()
    {
        _info.ToggleTutorialInfo();
        HideBubble();
    }

    /// <summary>Shows the bubble for a few seconds.</summary>
    public void ShowBubble()
    {
        Bubble.Active = true;
        _bubbleAnimator.Appear();
        _bubbleAnimator.StartRoutine(HideLater());

        IEnumerator<Wait> HideLater()
        {
            // If Toggle runs during these 4 seconds, it has already hidden the bubble. The call
            // below then does nothing once the bubble is inactive.
            yield return Wait.Seconds(BubbleSeconds);
            HideBubble();
        }
    }

    /// <summary>
    /// The tuning is read at the tap, so a change made after the panel was built still counts.
    /// Baritone has a lesson of its own; the other tunings share one.
    /// </summary>
    private static void ShowTuningVideo() => RouterSingleton.PushUrl(
        CoreModelLocator.CoreModel.Value.InstrumentDefinitionData.UkuleleTuning == TuningType.Baritone
            ? "lesson/b1-1" : "lesson/1-2");

    private void HideBubble()
    {
        // The bubble is switched off in the callback, after the fade; doing so at once would cut
        // the fade short.
        if (Bubble.Active)
            _bubbleAnimator.Disappear(() => Bubble.Active = false);
    }

    private SceneObject BuildBubble()
    {
        // On a phone the modes lie between the bubble and its button.
        RectNode upright = Anchored.TopRight(12, 118, 222, 40), wide = Anchored.TopRight(12, 60, 222, 40);
        return new("Help bubble", active: false)
        {
            upright, Responsive.Layouts(upright, wide), new Group(),
            new RoundedImage
            {
                Radius = CornerRadius.Capsule, Colour = Theme.Colour("surface-dark"), Shadow = Theme.Elevation("2"),
            },
            new Button { Clicked = { Toggle } }, new FocusRing(),
            Parts.Icon("help", Anchored.Left(16, 20, 20), "white/default"),
            Parts.Text(
                "Tips are here any time", "Title 3", Anchored.Inside(44, 0, 0, 0), "white/default",
                vertical: VerticalAlignment.Middle),
        };
    }

    private static SceneObject BuildPairs() => new SceneObject("Wide")
    {
        RectNode.Fill(),
    }.With(BuildColumn("Left", 0, 0.5f, Tips[..2]), BuildColumn("Right", 0.5f, 1, Tips[2..]));

    /// <summary>
    /// The edges are fractions of the parent's width: 0 to 1 fills it, 0 to 0.5 takes the left
    /// half.
    /// </summary>
    private static SceneObject BuildColumn(string name, float left, float right, Tip[] tips) => new SceneObject(name)
    {
        new RectNode { AnchorMin = new(left, 0), AnchorMax = new(right, 1) },
        new VerticalGroup { Padding = new(24, 76, 24, 16), Spacing = 20, ForceExpand = (true, false) },
    }.With(tips.Select(BuildRow));

    private static SceneObject BuildRow(Tip tip) => new(tip.Title)
    {
        new HorizontalGroup { Spacing = 14 },
        new SceneObject("Icon")
        {
            new LayoutElement { Preferred = new(44), Min = new(44) },
            new RoundedImage { Radius = 14, Colour = Theme.Colour("blue/50") },
            Parts.Icon(tip.Icon, Anchored.Middle(24, 24), "blue/700"),
        },
        new SceneObject("Text")
        {
            new LayoutElement { Flexible = new(1, 0) }, new VerticalGroup { Spacing = 2, ForceExpand = (true, false) },
            new SceneObject("Title") { Parts.Label(tip.Title, "Title 2") },
            new SceneObject("Words") { Parts.Label(tip.Words, "Body 2") },
        },
    };

    private readonly record struct Tip(string Icon, string Title, string Words);
}

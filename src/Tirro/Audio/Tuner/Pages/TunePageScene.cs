/*
 * Assembles the tune page from the tuner's engine and logic, the meter, the head with the pegs and
 * the mode switch. Entry supplies a builder, Build makes the page and its view, and Content
 * creates the parts and joins them through one TunePageViewContent. That content and the meter
 * share a single NativeTunerLogic. The remaining methods work out places, one for upright layouts
 * and one for landscape phones and tablets.
 */
using Modules.Audio;
using Modules.Audio.Tuner;
using Modules.Init;
using Orvo.UI;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Tune;

/// The tune page, put together.
public static class TunePageScene
{
    /// <summary>
    /// The mode switch starts at 68, right under the bar of that height, and ends at 68 + 44 = 112,
    /// so starting the meter at 124 leaves a gap of 12.
    /// </summary>
    private const float Top = 124;
    private const float ModesTop = 68;

    public static PageEntry Entry(Configuration configuration) => new("tune", "Tune", () => Build(configuration)) { Icon = "tuner" };

    private static SceneObject Build(Configuration configuration)
    {
        SceneObject page = new("Tuner") { RectNode.Fill() };
        TunePageStaticData data = new() { TunerDefinition = configuration.TunerDefinition };
        page.Add(new TunePageView
        {
            SceneData = data,
            ViewContainer = new()
            {
                Content = Content, ContentParent = page, VisibilityMode = VisibilityAndActiveStatus.ShowWhenEnabled,
            },
        });
        return page;
    }

    private static SceneObject Content()
    {
        // Declared ahead of the meter because the two need each other: the meter's button calls
        // the content, and the content takes the meter's labels. The lambda reads this variable
        // only when it runs, and until it is set the call does nothing.
        TunePageViewContent? content = null;
        NativeTuner engine = new();
        NativeTunerLogic logic = new() { Engine = engine };
        SoundSource tone = new(), inTune = new();
        TunerPlayer player = new() { AudioSource = tone, RepeatInterval = 2 };
        var meter = new TunerMeter(logic, () => content?.AllowMicrophone());
        TunerHead head = new();
        ModeSwitch modes = new();
        var hint = Parts.Label("", "Body 1", "text-primary", HorizontalAlignment.Center, VerticalAlignment.Middle);
        content = new()
        {
            Pegs = head.Pegs, ModeToggles = modes.Toggles, ModeMover = modes.Mover, ModeToggleParent = modes.Object,
            TooLowText = meter.TooLow, TooHighText = meter.TooHigh, HiLowParent = meter.Hints, NoteName = meter.Note,
            DogHouse = meter.Disc, HintText = hint, TunerLogic = logic, TunerReferenceSound = player, InTunePlayer = inTune,
            TunerVisualisation = meter.Visualisation,
        };
        return new("Content")
        {
            RectNode.Fill(), content,
            new SceneObject("Ears", active: false) { engine, logic },
            new SceneObject("Reference tone") { tone, player }, new SceneObject("In tune") { inTune },
            Bar(), Slot("Modes", Place.Top(ModeSwitch.Height, ModesTop), Upper(ModeSwitch.Height, ModesTop), modes.Object),
            Slot("Meter", Upright(1, 0.52f, Top, 0), Half(0), meter.Object),
            new SceneObject("Hint") { Upright(0.52f, 0.46f, 0, 0), Moved(Upright(0.52f, 0.46f, 0, 0), Hidden()), hint },
            Slot("Head", Upright(0.46f, 0, 0, TabBar.Height), Half(1), head.Object),
        };
    }

    private static SceneObject Bar() => new SceneObject("Bar") { Place.Top(68) }.With(
        Parts.Text("Tune", "Heading 2", Place.At(20, 18, 120, 32)));

    /// Something of a fixed size, scaled into its place.
    private static SceneObject Slot(string name, RectNode upright, RectNode wide, SceneObject content)
    {
        // This changes the object passed in, so each slot needs an object of its own.
        content.Add(new FillScaled());
        return new(name) { upright, Moved(upright, wide), content };
    }

    private static UIComponentFreeTransformModifier Moved(RectNode upright, RectNode wide) => new()
    {
        TransformConfigs =
            [new(LayoutType.Any, upright), new(LayoutType.PhoneLandscapeAny, wide), new(LayoutType.TabletAny, wide)],
    };

    /// <summary>
    /// The first two arguments are fractions of the parent's height, counted from its lower edge;
    /// the last two are then cut off in units. In a parent 800 high, the meter's (1, 0.52f, 124, 0)
    /// spans 416 to 676.
    /// </summary>
    private static RectNode Upright(float top, float bottom, float above, float below)
    {
        RectNode place = new() { AnchorMin = new(0, bottom), AnchorMax = new(1, top) };
        place.SetOffsets(new(0, below), new(0, -above));
        return place;
    }

    private static RectNode Upper(float height, float y) => Place.Top(height, y);

    /// <summary>
    /// Side 0 gives the anchors 0 to 0.5, the left half, and side 1 gives 0.5 to 1. Both halves end
    /// 12 above the lower edge and begin Top below the upper one.
    /// </summary>
    private static RectNode Half(int side)
    {
        RectNode place = new() { AnchorMin = new(side * 0.5f, 0), AnchorMax = new(0.5f + side * 0.5f, 1) };
        place.SetOffsets(new(0, 12), new(0, -Top));
        return place;
    }

    private static RectNode Hidden() => Place.Bottom(24, 4);
}

/*
 * Builds the object tree of the tune page and connects its parts. Build returns the outer object
 * and hands its view container the Content method; Content makes the sound parts, the meter, the
 * head with the pegs and the buttons, gives them to one TunePageViewContent and then arranges
 * everything in the tree. Several parts call back to that content but are made before it, so their
 * callbacks read a shared local variable when they run.
 */
using Modules.Audio;
using Modules.Audio.Tuner;
using Orvo.UI;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Tune;

/// The tune page, put together.
internal static class TunePageScene
{
    public static SceneObject Build(TunePageStaticData data)
    {
        SceneObject page = new("Tuner") { RectNode.Fill() };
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
        // Stays null until the parts it needs are made. The lambdas below capture the variable and
        // not its value, so they find the finished content when a button is pressed, and do
        // nothing before that.
        TunePageViewContent? content = null;
        // The ear makes sure of a string before it tells of one; a filter behind it would only hold the needle back.
        NativeTuner engine = new() { MedianFilterSize = 1 };
        NativeTunerLogic logic = new() { Engine = engine };
        SoundSource tone = new(), inTune = new() { Clip = PackagedSounds.InTune };
        TunerPlayer player = new() { AudioSource = tone, Notes = PackagedSounds.Tones, RepeatInterval = 2 };
        TunerMeter meter = new(logic, TunerTrouble.Build(() => content?.AllowMicrophone()));
        TunerHead head = new();
        ModeSwitch modes = new();
        var hint = Parts.Label("", "Body 1", "text-primary", HorizontalAlignment.Center, VerticalAlignment.Middle);
        var go = Buttons.Primary(
            "Go on", TunePageViewContent.BackFromTuner, Place.Middle(ModeSwitch.Width, Buttons.Height));
        var skip = Skip(() => content, TunePageViewContent.BackFromTuner);
        // Differs from the button above in where it leads: on to the home page instead of back.
        // ApplyTunerType decides by the tuner type which of the two is seen.
        var skipFirst = Skip(() => content, static () => RouterSingleton.PushUrl("home/"));
        var tutorial = TunerTutorial.Build(modes, meter, head, () => content);
        var panel = TunerHelp.Panel(() => content?.OpenTunerInfo(), out var info);
        var bubble = TunerHelp.Bubble(() => content?.OpenTunerInfo(), out var bubbleAnimator);
        var help = Buttons.Icon(
            "help", () => content?.OpenTunerInfo(), Place.TopRight(10, 12, Buttons.IconSize, Buttons.IconSize));
        var back = Buttons.Icon("back", TunePageViewContent.BackFromTuner, colour: "text-primary");
        // The page itself knows in which of its modes it listens.
        MicrophonePermissionChecker permission = new()
        {
            CheckPermissionOnStart = false, CheckPermissionOnForeground = false,
            OnMicPermissionGranted = { () => content?.OnMicPermissionGranted() },
            OnMicPermissionDenied = { () => content?.OnMicPermissionDenied() },
        };
        // Comes after the parts because it takes them at creation; from here on the callbacks
        // above reach it.
        content = new()
        {
            Pegs = head.Pegs, ModeToggles = modes.Toggles, ModeMover = modes.Mover, ModeToggleParent = modes.Object,
            TooLowText = meter.TooLow, TooHighText = meter.TooHigh, HiLowParent = meter.Hints,
            NoteName = meter.Disc.Note,
            DogHouse = meter.Disc.Object, HintText = new(hint), TunerLogic = logic, TunerReferenceSound = player,
            InTunePlayer = inTune, TunerVisualisation = meter.Visualisation, ContinueButton = go,
            SkipTunerButton = skip,
            SkipTunerButtonFtux = skipFirst, BackButton = back, TunerTutorial = tutorial, ToggleTutorials = help,
            TunerInfo = info, TunerInfoBubble = bubbleAnimator, PermissionChecker = permission,
        };
        // Whoever goes on to the next string wants to see that one.
        content.OnPegChange.AddListener(meter.Disc.InTune.EndAnimation);
        content.OnTunerModeChanged.AddListener(meter.Disc.InTune.EndAnimation);
        // The object with the engine and the logic starts inactive, and StartMicrophone activates
        // it once listening is allowed. The tone and the chime have objects of their own, so they
        // can play while that one is off.
        return new("Content")
        {
            RectNode.Fill(), content, permission, new SleepBlocker(),
            new SceneObject("Ears", active: false) { engine, logic },
            new SceneObject("Reference tone") { tone, player }, new SceneObject("In tune sound") { inTune },
            Title(back), TuningChip.Build(Place.TopRight(60, 16, 0, 0)), help, skip, skipFirst,
            TunerPlaces.Modes(modes, go), TunerPlaces.Meter(meter), TunerPlaces.Hint(hint),
            TunerPlaces.Instrument(head),
            tutorial.Object, panel, bubble,
        };
    }

    private static SceneObject Title(SceneObject back) => new("Title")
    {
        Place.At(20, 12, 160, Buttons.IconSize), new HorizontalGroup { Alignment = new(0, 0.5f) }, back,
        new SceneObject("Tune") { Parts.Label("Tune", "Heading 2") },
    };

    /// <summary>
    /// Takes a function and not the content itself, which does not exist yet when the two buttons
    /// are made.
    /// </summary>
    private static SceneObject Skip(Func<TunePageViewContent?> content, Action leave) => Buttons.Quiet("Skip", () =>
    {
        // Before leaving, because it reports the current address, which would be that of another
        // page afterwards.
        content()?.OnSkipTuneLesson();
        leave();
    }, Place.TopRight(4, 12, 56, Buttons.IconSize));
}

using Orvo.UI.Visual;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.EarTraining;

/// <summary>Hears the learner play a tune back. Whoever has no microphone goes on all the same.</summary>
internal sealed class EchoSlide : EarTrainingSlide
{
    private const float StaffWidth = 280, StaffHeight = 96;

    /// <summary>Below the staff there is room for the G under the lowest C.</summary>
    private const float Above = 32, Below = 76;

    private readonly SceneObject _micLevelBar = Progress.Bar(Place.Middle(0, Progress.Height), 0, "violet/400");
    private readonly TextLabel _words = Centred("", "Body 1");
    private readonly MelodyInstaller _installer;
    private readonly EchoEar _ear = new();

    public EchoSlide(MelodyPlayer player, Action again, Action played) :
        base("Your turn", null)
    {
        MelodySheetDisplay sheet = new(Place.Middle(StaffWidth, StaffHeight, y: (Below - Above) / 2));
        _installer = new(sheet, _ear, player);
        _ear.Heard.AddListener((_, heard) => _micLevelBar.Require<ProgressBar>().Progress = MicLevelOf(heard.Energy));
        Object.With(
            new SceneObject("Text") { _words }, new SceneObject("Sheet")
            {
                new LayoutElement { Preferred = new(-1, Above + StaffHeight + Below) },
                new RoundedImage { Radius = Cards.Radius, Shadow = Looks.Elevation("1") }, sheet.Object,
            }, _micLevelBar, Buttons.Secondary("Hear it again", again, icon: "replay"),
            Buttons.Quiet("I've played it", played));
        SlidedInto.AddListener(Listen);
        SlidedAway.AddListener(_ear.Rest);
    }

    public SceneEvent OnMelodyDetected => _ear.OnMelodyDetected;

    /// <summary>Lies beside the slides, for it begins while this one is still on its way.</summary>
    public SceneObject Ear => _ear.Object;

    public MelodyClip? Melody { get; set; }

    /// <summary>In percent, full at four powers of ten.</summary>
    private static float MicLevelOf(float energy) => Math.Clamp(25 * MathF.Log10(energy + 1), 0, 100);

    protected override void EnableStep()
    {
        Stage.Running.Microphone.Changed += ShowWhetherHeard;
        ShowWhetherHeard();
    }

    protected override void DisableStep() => Stage.Running.Microphone.Changed -= ShowWhetherHeard;

    private void ShowWhetherHeard()
    {
        var state = Stage.Running.Microphone.State;
        _words.Text = MicrophoneTrouble.Words(state, "go on when you have played it")
            ?? (state == MicrophoneState.Refused ? "The microphone is off. Go on when you have played it."
                : "Play it on your ukulele, or sing it.");
    }

    private void Listen()
    {
        _micLevelBar.Require<ProgressBar>().Progress = 0;
        _installer.Install(Melody?.Notes ?? []);
    }
}

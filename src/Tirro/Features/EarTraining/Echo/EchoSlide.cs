using Orvo.UI.Visual;
using Tirro.UI;

namespace Tirro.EarTraining;

/// <summary>Hears the learner play a tune back. Whoever has no microphone goes on all the same.</summary>
internal sealed class EchoSlide : EarTrainingSlide
{
    private const float StaffWidth = 280, StaffHeight = 96;

    private readonly SceneObject _micLevelBar = Progress.Bar(Place.Middle(0, Progress.Height), 0, "violet/400");
    private readonly MelodyInstaller _installer;
    private readonly EchoEar _ear = new();

    public EchoSlide(MelodyPlayer player, Action again, Action played) :
        base("Your turn", "Play it on your ukulele, or sing it.")
    {
        MelodySheetDisplay sheet = new(Place.Middle(StaffWidth, StaffHeight));
        _installer = new(sheet, _ear, player);
        _ear.Heard.AddListener((_, heard) => _micLevelBar.Require<ProgressBar>().Progress = MicLevelOf(heard.Energy));
        Object.With(
            new SceneObject("Sheet")
            {
                new LayoutElement { Preferred = new(-1, StaffHeight + 90) },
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

    private void Listen()
    {
        _micLevelBar.Require<ProgressBar>().Progress = 0;
        _installer.Install(Melody?.Notes ?? []);
    }
}

using Tirro.UI;

namespace Tirro.EarTraining;

/// <summary>Hears the learner play a tune back. Whoever has no microphone goes on all the same.</summary>
internal sealed class EchoSlide : EarTrainingSlide
{
    private readonly MelodyInstaller _installer;
    private readonly MelodyListener _ear = new();
    private readonly MelodyPaper _paper;
    private readonly HearingStrip _strip;

    public EchoSlide(MelodyPlayer player, Action again, Action played) : this(player, again, played, new(), new())
    {
    }

    private EchoSlide(MelodyPlayer player, Action again, Action played, MelodyPaper paper, HearingStrip strip) : base(
        "Your turn", Centred("Play it on your ukulele, or sing it.", "Body 1"), paper.Object, strip.Object,
        Buttons.Secondary("Hear it again", again, icon: "replay"), Buttons.Tertiary(
            "I've played it", played, Anchored.Middle(0, Buttons.CardHeight)))
    {
        (_paper, _strip) = (paper, strip);
        _installer = new(paper.Sheet, _ear, player);
        _ear.Heard.AddListener((_, heard) => strip.Hear(_ear.Pitch, heard.Energy));
        SlidedInto.AddListener(Listen);
        SlidedAway.AddListener(_ear.Rest);
    }

    public SceneEvent OnMelodyDetected => _ear.OnMelodyDetected;

    /// <summary>Lies beside the slides, for it begins while this one is still on its way.</summary>
    public SceneObject Ear => _ear.Object;

    public MelodyClip? Melody { get; set; }

    private void Listen()
    {
        _strip.Begin();
        _paper.Name = Melody?.MelodyId ?? "";
        _installer.Install(Melody?.Notes ?? []);
    }
}

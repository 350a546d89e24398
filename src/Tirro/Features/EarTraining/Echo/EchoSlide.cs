using Tirro.UI;

namespace Tirro.EarTraining;

/// <summary>Listens while the learner plays a tune back. There is also a button for learners without a
/// microphone.</summary>
internal sealed class EchoSlide : EarTrainingSlide
{
    private readonly MelodyInstaller _installer;
    private readonly MelodyListener _listener = new();
    private readonly MelodyPaper _paper;
    private readonly PitchStrip _strip;

    public EchoSlide(MelodyPlayer player, Action again, Action played) : this(player, again, played, new(), new())
    {
    }

    private EchoSlide(MelodyPlayer player, Action again, Action played, MelodyPaper paper, PitchStrip strip) : base(
        "Your turn", Centred("Play it on your ukulele, or sing it.", "Body 1"), paper.Object, strip.Object,
        Buttons.Secondary("Hear it again", again, icon: "replay"), Buttons.Tertiary(
            "I've played it", played, Anchored.Middle(0, Buttons.CardHeight)))
    {
        _paper = paper;
        _strip = strip;
        _installer = new(paper.Sheet, _listener, player);
        _listener.Heard.AddListener((_, heard) => strip.ShowPitch(_listener.Pitch, heard.Energy));
        SlidedInto.AddListener(Listen);
        SlidedAway.AddListener(_listener.Rest);
    }

    public SceneEvent OnMelodyDetected => _listener.OnMelodyDetected;

    /// <summary>The object of the listener. It is outside of the slide, because it starts while the slide is still
    /// inactive.</summary>
    public SceneObject Ear => _listener.Object;

    public MelodyClip? Melody { get; set; }

    private void Listen()
    {
        _strip.Begin();
        _paper.Name = Melody?.MelodyId ?? "";
        _installer.Install(Melody?.Notes ?? []);
    }
}

using Tirro.UI;

namespace Tirro.EarTraining;

/// <summary>Listens while the learner plays a tune back. Learners without a microphone go on by a button.</summary>
internal sealed class EchoSlide : EarTrainingSlide
{
    private readonly MelodyInstaller _installer;
    private readonly MelodyListener _listener = new();
    private readonly MelodyCard _card;
    private readonly PitchStrip _strip;

    public EchoSlide(MelodyPlayer player, Action replay, Action finish) : this(player, replay, finish, new(), new())
    {
    }

    private EchoSlide(MelodyPlayer player, Action replay, Action finish, MelodyCard card, PitchStrip strip) : base(
        "Your turn", BuildCentredText("Play it on your ukulele, or sing it.", "Body 1"), card.Object, strip.Object,
        Buttons.Secondary("Hear it again", replay, icon: "replay"),
        Buttons.Tertiary("I've played it", finish, Anchored.Middle(0, Buttons.CardHeight)))
    {
        _card = card;
        _strip = strip;
        _installer = new(card.Staff, _listener, player);
        _listener.PitchHeard.AddListener((_, heard) => strip.ShowPitch(_listener.Pitch, heard.Energy));
        SlidedInto.AddListener(Listen);
        SlidedAway.AddListener(_listener.StopListening);
    }

    public SceneEvent OnMelodyDetected => _listener.OnMelodyDetected;

    /// <summary>The object of the listener. It isn't part of the slide, because it starts while the slide is still
    /// inactive.</summary>
    public SceneObject ListenerObject => _listener.Object;

    public MelodyClip? Melody { get; set; }

    private void Listen()
    {
        _strip.Reset();
        _card.Name = Melody?.MelodyId ?? "";
        _installer.Install(Melody?.Notes ?? []);
    }
}

using Orvo.UI.Visual;
using Tirro.UI;

namespace Tirro.EarTraining;

/// <summary>Plays a tune, as often as the learner likes.</summary>
internal sealed class ListenSlide : EarTrainingSlide
{
    private readonly TextLabel _name = Centred("", "Heading 2");
    private readonly SceneObject _clipProgressBar = Progress.Bar(Place.Middle(0, Progress.Height), 0, "blue/400");
    private readonly SoundSource _audioSource = new();

    public ListenSlide() : base("Listen", null)
    {
        Player = new() { MelodySource = _audioSource, OnMelodyCompleted = { OnFinishedPlaying.Raise } };
        Sound = new("Sound") { _audioSource, Player };
        _clipProgressBar.Get<LayoutElement>()?.Flexible = new(1, -1);
        Object.With(new SceneObject("Name") { _name }, new("Tune")
        {
            new LayoutElement { Preferred = new(-1, 72) },
            new RoundedImage { Radius = Cards.Radius, Shadow = Looks.Elevation("1") },
            new HorizontalGroup { Padding = new(16, 0), Spacing = 16, Alignment = new(0, 0.5f) },
            Buttons.Round("volume", PlayMelody, Place.Middle(48, 48), "white/default", "blue/400"), _clipProgressBar,
        });
        SlidedInto.AddListener(PlayMelody);
        SlidedAway.AddListener(Player.StopMelody);
    }

    public SceneEvent OnFinishedPlaying { get; } = new();

    public MelodyPlayer Player { get; }

    /// <summary>Lies beside the slides, for it begins while this one is still on its way.</summary>
    public SceneObject Sound { get; }

    public MelodyClip? Melody
    {
        get;
        set
        {
            field = value;
            _name.Text = value?.MelodyId ?? "";
        }
    }

    public void PlayMelody()
    {
        _audioSource.Clip = Melody?.Clip;
        Player.PlayMelody();
    }

    protected override void UpdateStep()
    {
        if (_audioSource is { IsPlaying: true, Clip: { } clip })
            _clipProgressBar.Require<ProgressBar>().Progress = (float)(100 * _audioSource.Time / clip.Length);
    }
}

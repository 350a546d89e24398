using Tirro.UI;

namespace Tirro.Practice;

/// <summary>A hand that swings to one side and back on each beat.</summary>
public sealed class TempoTrainerMetronome : Behaviour
{
    private const float Way = 45;

    private Sequence? _metronomeAnimation;
    private float _bpm = 80;

    public required RectNode HandTransform { get; init; }

    public bool IsRunning { get; private set; }

    public void SetBpm(float bpm)
    {
        _bpm = bpm;
        if (IsRunning)
            Swing();
    }

    public void StartMetronome(float bpm)
    {
        if (IsRunning)
            return;
        IsRunning = true;
        SetBpm(bpm);
    }

    public void StopMetronome()
    {
        IsRunning = false;
        _metronomeAnimation?.Kill();
    }

    public void ResumeMetronome() => StartMetronome(_bpm);

    protected override void DisableStep() => StopMetronome();

    internal static SceneObject Build(RectNode place, out TempoTrainerMetronome metronome)
    {
        RectNode hand = new()
        {
            Anchor = new(0.5f, 0), Pivot = new(0.5f, 0), Position = new(0, 10), SizeDelta = new(4, 58),
        };
        metronome = new() { HandTransform = hand };
        return new("Metronome")
        {
            place, metronome, new SceneObject("Hand")
            {
                hand, new RoundedImage { Radius = Radii.Capsule, Colour = Looks.Colour("strum") },
                new SceneObject("Weight")
                {
                    Place.Middle(16, 16, y: 10),
                    new RoundedImage { Radius = Radii.Capsule, Colour = Looks.Colour("strum") },
                },
            },
            new SceneObject("Foot")
            {
                Place.Bottom(14, 0, 20), new RoundedImage { Radius = Radii.Capsule, Colour = Looks.Colour("grey/700") },
            },
        };
    }

    private void Swing()
    {
        _metronomeAnimation?.Kill();
        HandTransform.Rotation = 0;
        var half = 30 / _bpm;
        _metronomeAnimation = new(this);
        foreach (var angle in new[] { Way, 0, -Way, 0 })
            _metronomeAnimation.Append(HandTransform.TweenRotation(angle, half).Ease(Ease.OutSine));
        _metronomeAnimation.Repeat(-1);
    }
}

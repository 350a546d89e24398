namespace Tirro.Tuner;

/// <summary>Moves a peg a little, to show what to do with it.</summary>
public sealed class TuneIndicatorHelper : Behaviour
{
    private Sequence? _sequence;
    private Vector2 _restPosition;

    /// <summary>The kinds of movement.</summary>
    public enum HelperType
    {
        Mover,
        Rotator,

        /// <summary>No movement.</summary>
        SomethingElse,
        Slider,
        Fade,
        Scaler,
    }

    public HelperType Type { get; init; }

    /// <summary>Seconds that a movement takes.</summary>
    public float Speed { get; init; } = 3;

    /// <summary>Where a <see cref="HelperType.Mover"/> goes, as factors of its position at rest.</summary>
    public Vector2 Offset { get; init; } = new(0.95f, 1);

    /// <summary>Marks where a movement begins.</summary>
    public SceneObject? FromMoverHelper { get; init; }

    /// <summary>Marks where a movement ends.</summary>
    public SceneObject? ToMoverHelper { get; init; }

    /// <summary>Starts the movement from its beginning.</summary>
    public void Setup()
    {
        _sequence?.Kill();
        _sequence = new(Rect);
        _restPosition = Rect.LocalPosition;
        switch (Type)
        {
            case HelperType.Mover:
                _sequence.Append(Rect.TweenLocalPosition(_restPosition * Offset, Speed / 2))
                    .Append(Rect.TweenLocalPosition(_restPosition, Speed / 2))
                    .Append(Rect.PunchScale(new(-0.1f), Speed, 1)).Repeat(-1);
                break;
            case HelperType.Rotator:
                foreach (var angle in new[] { 30f, 0, -30, 0 })
                    _sequence.Append(Rect.TweenRotation(angle, Speed));
                _sequence.Repeat(-1);
                break;
            case HelperType.Scaler:
                _sequence.Append(Rect.TweenScale(1.2f, Speed)).Repeat(-1, LoopKind.BackAndForth);
                break;
            case HelperType.Slider or HelperType.Fade when FromMoverHelper is { } from && ToMoverHelper is { } to:
                MoveOnce(_sequence, from, to);
                break;
        }
    }

    public void Reset() => Setup();

    protected override void EnableStep() => Setup();

    protected override void DisableStep()
    {
        _sequence?.Kill();
        _sequence = null;
        // These two play once, and the peg stays where they end. All others were interrupted, and return it to its
        // start.
        if (Type is HelperType.Slider or HelperType.Fade)
            return;
        Rect.LocalPosition = _restPosition;
        Rect.Scale = Vector2.One;
        Rect.Rotation = 0;
    }

    private void MoveOnce(Sequence sequence, SceneObject from, SceneObject to)
    {
        from.Active = to.Active = false;
        Rect.WorldPosition = from.Rect.WorldPosition;
        Rect.Rotation = from.Rect.Rotation;
        if (Type == HelperType.Slider)
        {
            sequence.Append(Rect.TweenWorldPosition(to.Rect.WorldPosition, Speed * 0.5f));
        }
        else
        {
            sequence.Append(Rect.TweenScale(0.01f, Speed * 0.25f))
                .Call(() => (Rect.WorldPosition, Rect.Rotation) = (to.Rect.WorldPosition, to.Rect.Rotation))
                .Append(Rect.TweenScale(0.7f, Speed * 0.25f));
        }

        sequence.Call(() =>
        {
            to.Active = true;
            Enabled = false;
            Object.Active = false;
        });
    }
}

using Orvo.UI.Visual;

namespace Tirro.Tuner;

/// <summary>What a tuner's meter shows.</summary>
public enum TunerMeterState
{
    Inactive,

    /// <summary>Leaves the meter as it is.</summary>
    Pending,
    NeedsPermission,
    Active,
}

/// <summary>A meter that shows how far a tone is from its target, in semitones.</summary>
public abstract class TunerVisualisationBase : DiscreteMeter
{
    private TunerMeterState _mode;

    public SceneObject? LedBackground { get; init; }

    public SceneObject? LedForeground { get; init; }

    public SceneObject? PermissionWarning { get; init; }

    /// <summary>How fast the needle follows. After 1 / Speed seconds a third of the way is left.</summary>
    public float Speed { get; init; } = 5;

    /// <summary>The offset at the high edge of the meter, in semitones.</summary>
    public float PositiveEdge { get; set; } = 3;

    /// <summary>The offset at the low edge of the meter, in semitones.</summary>
    public float NegativeEdge { get; set; } = -3;

    public TunerMeterState Mode
    {
        get => _mode;
        set
        {
            _mode = value;
            SyncTunerMeterState(value);
        }
    }

    /// <summary>The semitones between both edges of the meter. The setter takes only half of that: the distance from
    /// the middle to each edge.</summary>
    public float Range
    {
        get => 2 * PositiveEdge;
        set => (PositiveEdge, NegativeEdge) = (value, -value);
    }

    /// <summary>How far the tone is from its target, in semitones.</summary>
    public float ActiveLedIndex
    {
        get => CurrentValue;
        set => CurrentValue = value;
    }

    /// <summary>Whether a tone is heard at the moment.</summary>
    protected bool IsActive { get; private set; }

    /// <summary>The position of the value on the meter: 0 at the low edge, 0.5 in tune, 1 at the high edge.</summary>
    protected float Clamped { get; private set; } = 0.5f;

    protected float LastClamped { get; private set; } = 0.5f;

    public void SyncUI() => SyncTunerMeterState(_mode);

    /// <summary>Shows the meter, the warning about the microphone, or neither.</summary>
    public virtual void SyncTunerMeterState(TunerMeterState state)
    {
        if (state == TunerMeterState.Pending)
            return;
        LedBackground?.Active = state == TunerMeterState.Active;
        LedForeground?.Active = state == TunerMeterState.Active;
        PermissionWarning?.Active = state == TunerMeterState.NeedsPermission;
    }

    /// <summary>Sets the colour of the light or the needle that shows the value.</summary>
    public virtual void SetLedColor(Colour colour) { }

    public void OnTuningBegan() => IsActive = true;

    public void OnTuningEnded() => IsActive = false;

    protected override void UpdateStep() =>
        Clamped = (PositiveEdge + Math.Clamp(CurrentValue, NegativeEdge, PositiveEdge)) / (2 * PositiveEdge);

    protected override void LateStep() => LastClamped = Clamped;

    /// <summary>Moves a value towards a target, for one frame. A higher rate is faster.</summary>
    protected static float Approach(float value, float target, float rate) =>
        value + (target - value) * Math.Clamp(rate * Stage.Running.Clock.Delta, 0, 1);
}

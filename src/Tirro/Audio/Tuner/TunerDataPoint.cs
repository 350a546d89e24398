namespace Modules.Audio.Tuner;

/// One reading of the ear. The pitch is a note number with its fraction; 0 or below is none.
public record struct TunerDataPoint(float TotalEnergy, float WinnerEnergy, float WinnerPitch);

public sealed class EngineEventWithTunerDataPoint : SceneEvent<TunerDataPoint>;

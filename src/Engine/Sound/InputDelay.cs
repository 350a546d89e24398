namespace Engine;

/// <summary>How much later than at first the microphone's sound comes in. Sound that waited while the program was held
/// up is handed over piece by piece, and all that follows waits behind it for good.</summary>
internal sealed class InputDelay
{
    /// <summary>In seconds. Pieces come unevenly, so the promptest of a while tells.</summary>
    private const double While = 0.5;

    /// <summary>A device has a clock of its own, which runs a trace slower than the computer's.</summary>
    private const double Drift = 0.0005;

    private double _given;
    private double _promptest = double.PositiveInfinity;
    private double _usual = double.PositiveInfinity;
    private double _lookAt;

    /// <summary>In seconds.</summary>
    public double Behind { get; private set; }

    /// <summary>So many samples have come at this moment.</summary>
    public void Note(int samples, double time)
    {
        _given += (double)samples / Microphone.Rate;
        _promptest = Math.Min(_promptest, time - _given);
        if (_lookAt == 0)
            _lookAt = time + While;
        if (time < _lookAt)
            return;
        _usual = Math.Min(_promptest, _usual + (time - _lookAt + While) * Drift);
        Behind = _promptest - _usual;
        (_promptest, _lookAt) = (double.PositiveInfinity, time + While);
    }
}

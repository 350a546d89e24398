namespace Engine;

/// <summary>Plays faster or slower at the same pitch: short pieces in their own speed, each begun where it fits best to
/// the one before and faded into it.</summary>
internal sealed class TimeStretcher(SampleRingBuffer sound)
{
    /// <summary>How far around its place a piece reads, in frames.</summary>
    public const int Reach = 3 * Piece;

    private const int Piece = 1323;
    private const int Fade = 441;
    private const int Search = 441;

    private double _read;
    private double _former;
    private int _played;

    public bool IsOn { get; private set; }

    /// <summary>The listener has jumped.</summary>
    public void Reset() => IsOn = false;

    /// <summary>The next frame, for this place in the sound. The step is that of the usual speed.</summary>
    public Vector2 Next(double place, double step)
    {
        if (!IsOn)
        {
            (_read, _played) = (place, Fade);
            IsOn = true;
        }
        else if (_played == Piece)
        {
            (_former, _read, _played) = (_read, FindNext(place), 0);
        }

        var frame = sound.At(_read);
        if (_played < Fade)
            frame = Vector2.Lerp(sound.At(_former), frame, (float)_played / Fade);
        _former += step;
        _read += step;
        _played++;
        return frame;
    }

    /// <summary>Where the sound goes on most like it would have after the last piece.</summary>
    private double FindNext(double place)
    {
        var (next, around) = ((long)_read, (long)place);
        var (best, found) = (float.NegativeInfinity, 0);
        for (var shift = -Search; shift <= Search; shift += 3)
        {
            var (alike, power) = (0f, 1e-6f);
            for (var i = 0; i < Fade; i += 4)
            {
                var frame = sound.At(around + shift + i);
                alike += Vector2.Dot(sound.At(next + i), frame);
                power += frame.LengthSquared();
            }

            alike /= MathF.Sqrt(power);
            if (alike > best)
                (best, found) = (alike, shift);
        }

        return place + found;
    }
}

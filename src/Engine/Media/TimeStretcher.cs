namespace Engine;

/// <summary>Changes the speed of a sound without changing its pitch: it plays short grains at normal speed, each
/// starting where it fits the one before best, and crossfades them.</summary>
internal sealed class TimeStretcher(SampleRingBuffer sound)
{
    /// <summary>How many frames beyond the position have to be decoded.</summary>
    public const int LookaheadFrames = 3 * GrainFrames;

    /// <summary>The length of a grain, 30 ms.</summary>
    private const int GrainFrames = 1323;

    /// <summary>The length of a crossfade, 10 ms.</summary>
    private const int FadeFrames = 441;

    /// <summary>How far a grain may begin before or after its proper position, 10 ms.</summary>
    private const int SearchFrames = 441;

    private double _grainPosition;
    private double _previousGrainPosition;
    private int _grainFrame;

    public bool IsOn { get; private set; }

    /// <summary>Drops the current grain, after which the next one starts without a crossfade.</summary>
    public void Reset() => IsOn = false;

    /// <summary>Returns the next output frame.</summary>
    /// <param name="position">The frame of the sound that is due now.</param>
    /// <param name="step">How far the sound moves per output frame at normal speed.</param>
    public Vector2 Next(double position, double step)
    {
        if (!IsOn)
        {
            (_grainPosition, _grainFrame) = (position, FadeFrames);
            IsOn = true;
        }
        else if (_grainFrame == GrainFrames)
        {
            (_previousGrainPosition, _grainPosition, _grainFrame) = (_grainPosition, FindNextGrain(position), 0);
        }

        var frame = sound.At(_grainPosition);
        if (_grainFrame < FadeFrames)
            frame = Vector2.Lerp(sound.At(_previousGrainPosition), frame, (float)_grainFrame / FadeFrames);
        _previousGrainPosition += step;
        _grainPosition += step;
        _grainFrame++;
        return frame;
    }

    /// <summary>Finds the start of the next grain: where the sound is most similar to the continuation of the last
    /// one.</summary>
    private double FindNextGrain(double position)
    {
        var continuation = (long)_grainPosition;
        var centre = (long)position;
        var bestSimilarity = float.NegativeInfinity;
        var bestShift = 0;
        // To save time, only every third shift is tried, and every fourth frame compared.
        for (var shift = -SearchFrames; shift <= SearchFrames; shift += 3)
        {
            var similarity = 0f;
            var power = 1e-6f;
            for (var i = 0; i < FadeFrames; i += 4)
            {
                var frame = sound.At(centre + shift + i);
                similarity += Vector2.Dot(sound.At(continuation + i), frame);
                power += frame.LengthSquared();
            }

            similarity /= MathF.Sqrt(power);
            if (similarity > bestSimilarity)
                (bestSimilarity, bestShift) = (similarity, shift);
        }

        return position + bestShift;
    }
}

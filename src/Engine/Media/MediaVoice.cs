namespace Engine;

/// <summary>Plays a media item. It fades where the sound starts, stops or jumps, so that no click is heard.</summary>
internal sealed class MediaVoice(MediaSound sound, Mixer mixer) : Voice
{
    /// <summary>The length of a crossfade in frames.</summary>
    private const int CrossfadeFrames = 256;

    private (int SeekCount, bool IsSilent) _previousState = (-1, true);
    private Vector2 _lastFrame;

    /// <summary>Writes the next frames. When the voice is stopped, the last block fades out, and the position of the
    /// sound stays where it began.</summary>
    protected override int Fill(Span<float> output, long outputFrame)
    {
        var filled = sound.Read(output, outputFrame, Speed, IsStopping, mixer.WaitsForDecoders);
        if (filled == 0)
            return 0;
        output = output[..(2 * filled)];
        // It is silent during a seek, and when the decoder is behind.
        var state = (SeekCount: sound.SeekCount, IsSilent: !output.ContainsAnyExcept(0f));
        if (state != _previousState)
            SmoothJump(output, _lastFrame - new Vector2(output[0], output[1]));
        _previousState = state;
        _lastFrame = new(output[^2], output[^1]);
        return filled;
    }

    private static void SmoothJump(Span<float> output, Vector2 step)
    {
        var frames = Math.Min(CrossfadeFrames, output.Length / 2);
        for (var i = 0; i < frames; i++)
        {
            var rest = step * (1 - (float)i / frames);
            output[2 * i] += rest.X;
            output[2 * i + 1] += rest.Y;
        }
    }
}

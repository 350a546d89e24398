/*
 * Fills output blocks with a clip's samples and tells which position of the clip is heard. Fill
 * notes each block's start in the timeline, writes the frames with Copy or Resample, then advances
 * _position. GetHeardPosition asks the timeline, since blocks are written before they are heard.
 * Seek only sets the position, and the next Fill restarts the timeline there. All three share this
 * state under _lock.
 */
namespace Engine;

/// <summary>Plays a clip from any position, at any speed, once or in a loop.</summary>
internal sealed class ClipVoice(SoundClip clip, double start, bool isLooping) : Voice
{
    private readonly Lock _lock = new();
    private double _position = start;
    private PositionTimeline _timeline;
    private bool _hasBegun;
    private volatile bool _isLooping = isLooping;

    public SoundClip Clip => clip;

    public bool IsLooping
    {
        get => _isLooping;
        set => _isLooping = value;
    }

    /// <summary>Returns the position in the clip, in frames, that is heard at this output frame.</summary>
    public double GetHeardPosition(double outputFrame)
    {
        lock (_lock)
        {
            // Until the first Fill after a start or seek, the timeline doesn't know the new
            // position.
            var position = _hasBegun ? _timeline.PositionAt(outputFrame) : _position;
            return _isLooping ? position % clip.Frames : Math.Min(position, clip.Frames);
        }
    }

    public void Seek(double position)
    {
        lock (_lock)
        {
            _position = position;
            _hasBegun = false;
        }
    }

    protected override int Fill(Span<float> output, long outputFrame)
    {
        lock (_lock)
        {
            // Clip frames per output frame: at speed 1, a clip of 22050 Hz gives 0.5.
            var step = Speed * clip.Rate / (double)Mixer.Rate;
            if (_hasBegun)
                _timeline.Continue(outputFrame, _position, step);
            else
                _timeline.Reset(outputFrame, _position, step);
            _hasBegun = true;
            var frames = output.Length / 2;
            // Rounded up so that the last partial step still gets a frame: 10 clip frames left at
            // step 1.5 give 7. Past the end it is 0.
            if (!_isLooping)
                frames = Math.Min(frames, (int)Math.Ceiling(Math.Max(0, clip.Frames - _position) / step));
            if (step == 1 && _position == Math.Floor(_position))
                Copy(output[..(2 * frames)]);
            else
                Resample(output[..(2 * frames)], step);
            // This isn't wrapped in a loop, so that the timeline sees steady progress. Whoever
            // reads it takes the remainder.
            _position += frames * step;
            return frames;
        }
    }

    private void Copy(Span<float> output)
    {
        var samples = clip.Samples;
        // Mono goes to both sides; of more than two channels, only the first two are used.
        var right = clip.Channels > 1 ? 1 : 0;
        var index = (int)(_position % clip.Frames) * clip.Channels;
        for (var i = 0; i < output.Length; i += 2)
        {
            output[i] = samples[index];
            output[i + 1] = samples[index + right];
            index += clip.Channels;
            if (index == samples.Length)
                index = 0;
        }
    }

    /// <summary>Resamples with cubic interpolation between four samples.</summary>
    internal void Resample(Span<float> output, double step)
    {
        var right = clip.Channels > 1 ? 1 : 0;
        var position = _position % clip.Frames;
        for (var i = 0; i < output.Length; i += 2)
        {
            var frame = (int)position;
            var fraction = (float)(position - frame);
            output[i] = Interpolate(frame, 0, fraction);
            output[i + 1] = right == 0 ? output[i] : Interpolate(frame, 1, fraction);
            position += step;
            // One subtraction is enough only while step doesn't exceed the clip's length.
            if (position >= clip.Frames)
                position -= clip.Frames;
        }
    }

    private float Interpolate(int frame, int channel, float t)
    {
        var a = SampleAt(frame - 1, channel);
        var b = SampleAt(frame, channel);
        var c = SampleAt(frame + 1, channel);
        var d = SampleAt(frame + 2, channel);
        // A Catmull-Rom spline through the four samples.
        return b + 0.5f * t * (c - a + t * (2 * a - 5 * b + 4 * c - d + t * (3 * (b - c) + d - a)));
    }

    private float SampleAt(int frame, int channel)
    {
        // Neighbours outside the clip are silent, or in a loop come from its other end: with 100
        // frames, -1 becomes 99 and 101 becomes 1.
        if (frame < 0 || frame >= clip.Frames)
        {
            if (!_isLooping)
                return 0;
            frame = (frame + clip.Frames) % clip.Frames;
        }

        return clip.Samples[frame * clip.Channels + channel];
    }
}

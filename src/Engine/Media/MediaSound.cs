namespace Engine;

/// The sound of a media item: decoded a little ahead on a thread of its own, and taken by the mixer.
internal sealed class MediaSound : IDisposable
{
    private const int Capacity = 1 << 16;
    private const int Portion = 4096;

    private readonly object _gate = new();
    private readonly SoundFile _file;
    private readonly float[] _ring = new float[2 * Capacity];
    private readonly Action _sought;
    private readonly Action<Exception> _failed;
    private Track _track;
    private double _place;
    private long _written;
    private long _wanted = -1;
    private double _end;
    private bool _isAtEnd;
    private bool _isLoop;
    private bool _isClosed;

    /// Both callbacks come on the decoding thread.
    public MediaSound(SoundFile file, Action sought, Action<Exception> failed)
    {
        _file = file;
        _sought = sought;
        _failed = failed;
        Length = (double)file.Frames / file.Rate;
        new Thread(Decode) { IsBackground = true, Name = "Media" }.Start();
    }

    /// In seconds.
    public double Length { get; }

    public bool IsLoop
    {
        get => _isLoop;
        set
        {
            lock (_gate)
            {
                _isLoop = value;
                _isAtEnd &= !value;
                Monitor.PulseAll(_gate);
            }
        }
    }

    /// Everything has gone to the output.
    public bool IsOver
    {
        get
        {
            lock (_gate)
                return _isAtEnd && _wanted < 0 && _place >= _written;
        }
    }

    /// Whether the end was heard by this moment of the output.
    public bool IsHeardOut(double output)
    {
        lock (_gate)
            return output >= _end;
    }

    /// The second of the item that is heard at this moment of the output.
    public double Heard(double output)
    {
        lock (_gate)
        {
            var place = _wanted >= 0 ? _wanted : _track.At(output);
            var within = place % _file.Frames;
            // At the end of the last round it stands at the end, not at the beginning.
            return (within == 0 && place > 0 && !_isLoop ? _file.Frames : within) / _file.Rate;
        }
    }

    public void Seek(double seconds)
    {
        lock (_gate)
        {
            _wanted = (long)Math.Round(Math.Clamp(seconds, 0, Length) * _file.Rate);
            Monitor.PulseAll(_gate);
        }
    }

    /// Writes stereo frames. Fewer than asked for at the end of the item; silence while the decoder is behind, unless
    /// the output waits for it.
    public int Read(Span<float> output, long position, double speed, bool isLast, bool waits)
    {
        lock (_gate)
        {
            var step = speed * _file.Rate / Mixer.Rate;
            var frames = output.Length / 2;
            while (waits && !_isClosed && !Holds(frames, step))
                Monitor.Wait(_gate);
            var ready = _wanted >= 0 ? 0 : (int)Math.Min(frames, Math.Max(0, (_written - _place) / step));
            for (var i = 0; i < ready; i++)
                Put(output[(2 * i)..], _place + i * step);
            output[(2 * ready)..].Clear();
            _track.Turn(position, _place, isLast ? 0 : step);
            if (isLast)
                return frames;
            _place += ready * step;
            if (_isAtEnd && _wanted < 0 && ready < frames)
            {
                _place = _written;
                _end = position + ready;
                _track.Turn(position + ready, Math.Ceiling(_place / _file.Frames) * _file.Frames, 0);
                return ready;
            }

            if (ready < frames)
                _track.Turn(position + ready, _place, 0);
            Monitor.PulseAll(_gate);
            return frames;
        }
    }

    public void Dispose()
    {
        lock (_gate)
        {
            _isClosed = true;
            Monitor.PulseAll(_gate);
        }
    }

    private bool Holds(int frames, double step) => _wanted < 0 && (_isAtEnd || _written - _place > frames * step + 1);

    private void Put(Span<float> output, double place)
    {
        var frame = (long)place;
        var between = (float)(place - frame);
        var (a, b) = ((int)(frame & (Capacity - 1)), (int)(Math.Min(frame + 1, _written - 1) & (Capacity - 1)));
        output[0] = _ring[2 * a] + (_ring[2 * b] - _ring[2 * a]) * between;
        output[1] = _ring[2 * a + 1] + (_ring[2 * b + 1] - _ring[2 * a + 1]) * between;
    }

    private void Decode()
    {
        var portion = new float[Portion * _file.Channels];
        try
        {
            while (Next() is { } seek)
            {
                if (seek >= 0)
                    _file.Seek(seek);
                Take(portion.AsSpan(0, _file.Read(portion)), seek);
            }
        }
        catch (Exception error)
        {
            lock (_gate)
            {
                _isAtEnd = true;
                _wanted = -1;
                Monitor.PulseAll(_gate);
            }

            _failed(error);
        }
        finally
        {
            _file.Dispose();
        }
    }

    /// Waits for room or a wish: the frame to go to, −1 to go on, or none to end.
    private long? Next()
    {
        lock (_gate)
        {
            while (!_isClosed && _wanted < 0 && (_isAtEnd || _written - _place > Capacity - 2 * Portion))
                Monitor.Wait(_gate);
            return _isClosed ? null : _wanted;
        }
    }

    private void Take(ReadOnlySpan<float> samples, long seek)
    {
        var hasArrived = false;
        lock (_gate)
        {
            if (seek < 0 && _wanted >= 0)
                return;
            if (seek >= 0)
            {
                _written = seek;
                _place = seek;
                _track.Jump(0, seek, 0);
                _isAtEnd = false;
                hasArrived = _wanted == seek;
                if (hasArrived)
                    _wanted = -1;
            }

            var right = _file.Channels > 1 ? 1 : 0;
            for (var i = 0; i < samples.Length; i += _file.Channels, _written++)
            {
                var at = 2 * (int)(_written & (Capacity - 1));
                _ring[at] = samples[i];
                _ring[at + 1] = samples[i + right];
            }

            if (samples.Length == 0 && _isLoop)
                _file.Seek(0);
            else
                _isAtEnd = samples.Length == 0;
            Monitor.PulseAll(_gate);
        }

        if (hasArrived)
            _sought();
    }
}

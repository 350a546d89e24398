namespace Engine;

/// <summary>The sound of a media item: decoded a little ahead on a thread of its own, and taken by the mixer.</summary>
internal sealed class MediaSound : IDisposable
{
    private const int Portion = 4096;

    private readonly object _lock = new();
    private readonly SoundFile _file;
    private readonly SampleRingBuffer _ring = new();
    private readonly TimeStretcher _stretcher;
    private readonly Action _sought;
    private readonly Action<Exception> _failed;
    private Track _track;
    private double _place;
    private long _wanted = -1;
    private double _end;
    private bool _isAtEnd;
    private bool _isLoop;

    /// <summary>What was decoded of the next round is not wanted; the one after this begins at the beginning.</summary>
    private bool _isCut;
    private bool _isClosed;
    private bool _hasFailed;
    private int _jumps;

    /// <summary>Both callbacks come on the decoding thread.</summary>
    public MediaSound(SoundFile file, Action sought, Action<Exception> failed)
    {
        _file = file;
        _sought = sought;
        _failed = failed;
        _stretcher = new TimeStretcher(_ring);
        Length = (double)file.Frames / file.Rate;
        new Thread(Decode) { IsBackground = true, Name = "Media" }.Start();
    }

    /// <summary>In seconds.</summary>
    public double Length { get; }

    /// <summary>How often it has gone on at another place.</summary>
    public int Jumps => Volatile.Read(ref _jumps);

    /// <summary>The file broke off. Whoever plays it is told, and until then it has not come to its end.</summary>
    public bool HasFailed
    {
        get
        {
            lock (_lock)
                return _hasFailed;
        }
    }

    public bool IsLoop
    {
        get => _isLoop;
        set
        {
            lock (_lock)
            {
                _isLoop = value;
                if (value)
                    _isAtEnd = false;
                else
                    EndRound();
                Monitor.PulseAll(_lock);
            }
        }
    }

    public bool IsSeeking
    {
        get
        {
            lock (_lock)
                return _wanted >= 0;
        }
    }

    /// <summary>Everything has gone to the output.</summary>
    public bool IsOver
    {
        get
        {
            lock (_lock)
                return _isAtEnd && _wanted < 0 && _place >= _ring.Written;
        }
    }

    /// <summary>Worth waking the decoder for.</summary>
    private bool HasRoom => _ring.Written - _place <= SampleRingBuffer.Capacity - 2 * Portion;

    /// <summary>Whether the end was heard by this moment of the output.</summary>
    public bool IsHeardOut(double output)
    {
        lock (_lock)
            return output >= _end;
    }

    /// <summary>The second of the item that is heard at this moment of the output.</summary>
    public double Heard(double output)
    {
        lock (_lock)
        {
            var place = _wanted >= 0 ? _wanted : _track.At(output);
            var within = place % _file.Frames;
            // At the end of the last round it stands at the end, not at the beginning.
            return (within == 0 && place > 0 && !_isLoop ? _file.Frames : within) / _file.Rate;
        }
    }

    public void Seek(double seconds)
    {
        lock (_lock)
        {
            _wanted = (long)Math.Round(Math.Clamp(seconds, 0, Length) * _file.Rate);
            Monitor.PulseAll(_lock);
        }
    }

    /// <summary>Writes stereo frames. Fewer than asked for at the end of the item; silence while the decoder is behind,
    /// unless the output waits for it.</summary>
    public int Read(Span<float> output, long position, double speed, bool isLast, bool waits)
    {
        lock (_lock)
        {
            var usual = (double)_file.Rate / Mixer.Rate;
            var step = speed * usual;
            var isStretched = speed != 1 || _stretcher.IsOn;
            var frames = output.Length / 2;
            while (waits && !_isClosed && CountReady(step, isStretched) < frames && (_wanted >= 0 || !_isAtEnd))
                Monitor.Wait(_lock);
            var ready = Math.Min(frames, CountReady(step, isStretched));
            for (var i = 0; i < ready; i++)
            {
                var place = _place + i * step;
                var frame = isStretched ? _stretcher.Next(place, usual) : _ring.At(place);
                (output[2 * i], output[2 * i + 1]) = (frame.X, frame.Y);
            }

            output[(2 * ready)..].Clear();
            _track.Turn(position, _place, isLast ? 0 : step);
            if (isLast)
            {
                _stretcher.Reset();
                return frames;
            }

            _place += ready * step;
            if (_isAtEnd && _wanted < 0 && ready < frames)
            {
                _place = _ring.Written;
                _end = position + ready;
                _track.Turn(position + ready, Math.Ceiling(_place / _file.Frames) * _file.Frames, 0);
                return ready;
            }

            if (ready < frames)
                _track.Turn(position + ready, _place, 0);
            if (HasRoom)
                Monitor.PulseAll(_lock);
            return frames;
        }
    }

    public void Dispose()
    {
        lock (_lock)
        {
            _isClosed = true;
            Monitor.PulseAll(_lock);
        }
    }

    /// <summary>The output frames that can be made of what is decoded.</summary>
    private int CountReady(double step, bool isStretched)
    {
        var ahead = _ring.Written - _place - (isStretched && !_isAtEnd ? TimeStretcher.Reach : 0);
        return _wanted >= 0 ? 0 : (int)Math.Max(0, ahead / step);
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
            lock (_lock)
            {
                _isAtEnd = _hasFailed = true;
                _wanted = -1;
                Monitor.PulseAll(_lock);
            }

            _failed(error);
        }
        finally
        {
            _file.Dispose();
        }
    }

    /// <summary>This round is the last.</summary>
    private void EndRound()
    {
        var end = (long)Math.Ceiling(_place / _file.Frames) * _file.Frames;
        if (end == 0 || _ring.Written <= end)
            return;
        _ring.CutAt(end);
        _isAtEnd = true;
        _isCut = true;
    }

    /// <summary>Waits for room or a wish: the frame to go to, −1 to go on, or none to end.</summary>
    private long? Next()
    {
        lock (_lock)
        {
            while (!_isClosed && _wanted < 0 && (_isAtEnd || !HasRoom))
                Monitor.Wait(_lock);
            if (_isClosed)
                return null;
            if (_isCut && _wanted < 0)
                _file.Seek(0);
            _isCut = false;
            return _wanted;
        }
    }

    private void Take(ReadOnlySpan<float> samples, long seek)
    {
        var hasArrived = false;
        lock (_lock)
        {
            if (seek < 0 && (_wanted >= 0 || _isCut))
                return;
            if (seek >= 0)
            {
                _ring.StartAt(seek);
                _jumps++;
                _stretcher.Reset();
                _place = seek;
                _track.Jump(0, seek, 0);
                _isAtEnd = false;
                hasArrived = _wanted == seek;
                if (hasArrived)
                    _wanted = -1;
            }

            _ring.Write(samples, _file.Channels);
            if (samples.Length == 0 && _isLoop)
                _file.Seek(0);
            else
                _isAtEnd = samples.Length == 0;
            Monitor.PulseAll(_lock);
        }

        if (hasArrived)
            _sought();
    }
}

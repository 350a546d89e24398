namespace Engine;

/// <summary>The sound of a media item. A thread of its own decodes it a little ahead, and the mixer reads it.</summary>
internal sealed class MediaSound : IDisposable
{
    private const int ChunkFrames = 4096;

    private readonly object _lock = new();
    private readonly SoundFile _file;
    private readonly SampleRingBuffer _ring = new();
    private readonly TimeStretcher _stretcher;
    private readonly Action _onSeekEnded;
    private readonly Action<Exception> _onFailed;
    private PositionTimeline _timeline;
    private double _position;
    private long _seekTarget = -1;
    private double _endFrame;
    private bool _isAtEnd;
    private bool _isLoop;

    /// <summary>Whether the start of the next loop was already decoded when looping was turned off, and has been
    /// dropped from the buffer.</summary>
    private bool _isCut;
    private bool _isClosed;
    private bool _hasFailed;
    private int _jumps;

    /// <summary>Opens the sound. Both callbacks are called on the decoding thread.</summary>
    public MediaSound(SoundFile file, Action sought, Action<Exception> failed)
    {
        _file = file;
        _onSeekEnded = sought;
        _onFailed = failed;
        _stretcher = new TimeStretcher(_ring);
        Length = (double)file.Frames / file.Rate;
        new Thread(Decode) { IsBackground = true, Name = "Media" }.Start();
    }

    /// <summary>The length in seconds.</summary>
    public double Length { get; }

    /// <summary>The number of seeks so far.</summary>
    public int Jumps => Volatile.Read(ref _jumps);

    /// <summary>Whether reading the file has failed. The player unloads the sound then.</summary>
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
                    EndLoop();
                Monitor.PulseAll(_lock);
            }
        }
    }

    public bool IsSeeking
    {
        get
        {
            lock (_lock)
                return _seekTarget >= 0;
        }
    }

    /// <summary>Whether everything was passed to the output.</summary>
    public bool IsOver
    {
        get
        {
            lock (_lock)
                return _isAtEnd && _seekTarget < 0 && _position >= _ring.End;
        }
    }

    /// <summary>Whether the buffer has enough space for the decoder to continue.</summary>
    private bool CanEnqueue => _ring.End - _position <= SampleRingBuffer.Capacity - 2 * ChunkFrames;

    /// <summary>Whether the end has been heard at this output frame.</summary>
    public bool HasEndBeenHeard(double output)
    {
        lock (_lock)
            return output >= _endFrame;
    }

    /// <summary>Returns the position, in seconds, that is heard at this output frame.</summary>
    public double HeardSeconds(double output)
    {
        lock (_lock)
        {
            var place = _seekTarget >= 0 ? _seekTarget : _timeline.PositionAt(output);
            var within = place % _file.Frames;
            // After the last loop the position is the end, not the beginning.
            return (within == 0 && place > 0 && !_isLoop ? _file.Frames : within) / _file.Rate;
        }
    }

    public void Seek(double seconds)
    {
        lock (_lock)
        {
            _seekTarget = (long)Math.Round(Math.Clamp(seconds, 0, Length) * _file.Rate);
            Monitor.PulseAll(_lock);
        }
    }

    /// <summary>Writes stereo frames: fewer than requested at the end of the item, and silence while the decoder is
    /// behind, unless the output waits for it.</summary>
    public int Read(Span<float> output, long position, double speed, bool isLast, bool waits)
    {
        lock (_lock)
        {
            var usual = (double)_file.Rate / Mixer.Rate;
            var step = speed * usual;
            var isStretched = speed != 1 || _stretcher.IsOn;
            var frames = output.Length / 2;
            while (waits && !_isClosed && CountReady(step, isStretched) < frames && (_seekTarget >= 0 || !_isAtEnd))
                Monitor.Wait(_lock);
            var ready = Math.Min(frames, CountReady(step, isStretched));
            for (var i = 0; i < ready; i++)
            {
                var place = _position + i * step;
                var frame = isStretched ? _stretcher.Next(place, usual) : _ring.At(place);
                output[2 * i] = frame.X;
                output[2 * i + 1] = frame.Y;
            }

            output[(2 * ready)..].Clear();
            _timeline.Continue(position, _position, isLast ? 0 : step);
            if (isLast)
            {
                _stretcher.Reset();
                return frames;
            }

            _position += ready * step;
            if (_isAtEnd && _seekTarget < 0 && ready < frames)
            {
                _position = _ring.End;
                _endFrame = position + ready;
                _timeline.Continue(position + ready, Math.Ceiling(_position / _file.Frames) * _file.Frames, 0);
                return ready;
            }

            if (ready < frames)
                _timeline.Continue(position + ready, _position, 0);
            if (CanEnqueue)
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

    /// <summary>Returns how many output frames the decoded part is enough for.</summary>
    private int CountReady(double step, bool isStretched)
    {
        var ahead = _ring.End - _position - (isStretched && !_isAtEnd ? TimeStretcher.LookaheadFrames : 0);
        return _seekTarget >= 0 ? 0 : (int)Math.Max(0, ahead / step);
    }

    private void Decode()
    {
        var portion = new float[ChunkFrames * _file.Channels];
        try
        {
            while (WaitForWork() is { } seek)
            {
                if (seek >= 0)
                    _file.Seek(seek);
                Enqueue(portion.AsSpan(0, _file.Read(portion)), seek);
            }
        }
        catch (Exception error)
        {
            lock (_lock)
            {
                _isAtEnd = _hasFailed = true;
                _seekTarget = -1;
                Monitor.PulseAll(_lock);
            }

            _onFailed(error);
        }
        finally
        {
            _file.Dispose();
        }
    }

    /// <summary>Makes the current loop the last one, and drops what was decoded of the next.</summary>
    private void EndLoop()
    {
        var end = (long)Math.Ceiling(_position / _file.Frames) * _file.Frames;
        if (end == 0 || _ring.End <= end)
            return;
        _ring.CutAt(end);
        _isAtEnd = true;
        _isCut = true;
    }

    /// <summary>Waits until there is space in the buffer or a request. Returns the frame to seek to, -1 to continue, or
    /// null to end.</summary>
    private long? WaitForWork()
    {
        lock (_lock)
        {
            while (!_isClosed && _seekTarget < 0 && (_isAtEnd || !CanEnqueue))
                Monitor.Wait(_lock);
            if (_isClosed)
                return null;
            if (_isCut && _seekTarget < 0)
                _file.Seek(0);
            _isCut = false;
            return _seekTarget;
        }
    }

    private void Enqueue(ReadOnlySpan<float> samples, long seek)
    {
        var hasArrived = false;
        lock (_lock)
        {
            if (seek < 0 && (_seekTarget >= 0 || _isCut))
                return;
            if (seek >= 0)
            {
                _ring.StartAt(seek);
                _jumps++;
                _stretcher.Reset();
                _position = seek;
                _timeline.Reset(0, seek, 0);
                _isAtEnd = false;
                hasArrived = _seekTarget == seek;
                if (hasArrived)
                    _seekTarget = -1;
            }

            _ring.Write(samples, _file.Channels);
            if (samples.Length == 0 && _isLoop)
                _file.Seek(0);
            else
                _isAtEnd = samples.Length == 0;
            Monitor.PulseAll(_lock);
        }

        if (hasArrived)
            _onSeekEnded();
    }
}

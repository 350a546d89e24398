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

    /// <summary>Tells which position is heard at which output frame, since the mixer reads ahead.</summary>
    private PositionTimeline _timeline;

    /// <summary>The next frame to pass to the output.</summary>
    private double _position;

    /// <summary>The frame to seek to, or -1.</summary>
    private long _seekTarget = -1;

    /// <summary>The output frame at which the end of the sound is heard.</summary>
    private double _endFrame;
    private bool _isAtEnd;
    private bool _isLooping;

    /// <summary>Whether the file was already read to the end of the loop when looping was turned off. What was decoded of
    /// the next loop has been dropped.</summary>
    private bool _isLoopCut;
    private bool _isClosed;
    private bool _hasFailed;
    private int _seekCount;

    /// <summary>Opens the sound. Both callbacks are called on the decoding thread.</summary>
    public MediaSound(SoundFile file, Action onSeekEnded, Action<Exception> onFailed)
    {
        _file = file;
        _onSeekEnded = onSeekEnded;
        _onFailed = onFailed;
        _stretcher = new TimeStretcher(_ring);
        Duration = (double)file.Frames / file.Rate;
        new Thread(Decode) { IsBackground = true, Name = "Media" }.Start();
    }

    /// <summary>The length in seconds.</summary>
    public double Duration { get; }

    /// <summary>The number of seeks so far.</summary>
    public int SeekCount => Volatile.Read(ref _seekCount);

    /// <summary>Whether reading the file has failed. The player unloads the sound then.</summary>
    public bool HasFailed
    {
        get
        {
            lock (_lock)
                return _hasFailed;
        }
    }

    public bool IsLooping
    {
        get => _isLooping;
        set
        {
            lock (_lock)
            {
                _isLooping = value;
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
    public bool HasEndBeenHeard(double outputFrame)
    {
        lock (_lock)
            return outputFrame >= _endFrame;
    }

    /// <summary>Returns the position, in seconds, that is heard at this output frame.</summary>
    public double GetHeardSeconds(double outputFrame)
    {
        lock (_lock)
        {
            var position = _seekTarget >= 0 ? _seekTarget : _timeline.PositionAt(outputFrame);
            var wrapped = position % _file.Frames;
            // After the last loop the position is the end, not the beginning.
            return (wrapped == 0 && position > 0 && !_isLooping ? _file.Frames : wrapped) / _file.Rate;
        }
    }

    public void Seek(double seconds)
    {
        lock (_lock)
        {
            _seekTarget = (long)Math.Round(Math.Clamp(seconds, 0, Duration) * _file.Rate);
            Monitor.PulseAll(_lock);
        }
    }

    /// <summary>Writes stereo frames: fewer than requested at the end of the item, and silence while the decoder is
    /// behind, unless the output waits for it.</summary>
    /// <param name="isLast">Whether the output stops after this block. It fades the block out, and the position stays
    /// where the block begins.</param>
    public int Read(Span<float> output, long outputFrame, double speed, bool isLast, bool waitsForDecoder)
    {
        lock (_lock)
        {
            var normalStep = (double)_file.Rate / Mixer.Rate;
            var step = speed * normalStep;
            var isStretched = speed != 1 || _stretcher.IsOn;
            var frames = output.Length / 2;
            while (waitsForDecoder && !_isClosed && CountReady(step, isStretched) < frames
                && (_seekTarget >= 0 || !_isAtEnd))
            {
                Monitor.Wait(_lock);
            }

            var readyFrames = Math.Min(frames, CountReady(step, isStretched));
            for (var i = 0; i < readyFrames; i++)
            {
                var position = _position + i * step;
                var frame = isStretched ? _stretcher.Next(position, normalStep) : _ring.At(position);
                output[2 * i] = frame.X;
                output[2 * i + 1] = frame.Y;
            }

            output[(2 * readyFrames)..].Clear();
            _timeline.Continue(outputFrame, _position, isLast ? 0 : step);
            if (isLast)
            {
                _stretcher.Reset();
                return frames;
            }

            _position += readyFrames * step;
            if (_isAtEnd && _seekTarget < 0 && readyFrames < frames)
            {
                _position = _ring.End;
                _endFrame = outputFrame + readyFrames;
                _timeline.Continue(outputFrame + readyFrames, Math.Ceiling(_position / _file.Frames) * _file.Frames, 0);
                return readyFrames;
            }

            if (readyFrames < frames)
                _timeline.Continue(outputFrame + readyFrames, _position, 0);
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
        var buffer = new float[ChunkFrames * _file.Channels];
        try
        {
            while (WaitForWork() is { } seek)
            {
                if (seek >= 0)
                    _file.Seek(seek);
                Enqueue(buffer.AsSpan(0, _file.Read(buffer)), seek);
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
        var end = Math.Max(1, (long)Math.Ceiling(_position / _file.Frames)) * _file.Frames;
        if (_ring.End < end)
            return;
        _ring.CutAt(end);
        _isAtEnd = true;
        _isLoopCut = true;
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
            if (_isLoopCut && _seekTarget < 0)
                _file.Seek(0);
            _isLoopCut = false;
            return _seekTarget;
        }
    }

    private void Enqueue(ReadOnlySpan<float> samples, long seek)
    {
        var isSeekDone = false;
        lock (_lock)
        {
            if (seek < 0 && (_seekTarget >= 0 || _isLoopCut))
                return;
            if (seek >= 0)
            {
                _ring.StartAt(seek);
                _seekCount++;
                _stretcher.Reset();
                _position = seek;
                _timeline.Reset(0, seek, 0);
                _isAtEnd = _isLoopCut = false;
                isSeekDone = _seekTarget == seek;
                if (isSeekDone)
                    _seekTarget = -1;
            }

            _ring.Write(samples, _file.Channels);
            if (samples.Length == 0 && _isLooping)
                _file.Seek(0);
            else
                _isAtEnd = samples.Length == 0;
            Monitor.PulseAll(_lock);
        }

        if (isSeekDone)
            _onSeekEnded();
    }
}

namespace Tirro.PlayAlong;

/// <summary>Where the song is, and how fast, as the learner wants it. Positions are measures.</summary>
internal sealed class SongTransport
{
    private readonly HashSet<int> _playedMeasures = [];
    private bool _wasPlaying;

    public SongTransport()
    {
        Progress = new(OnPositionProgressPointerDown, OnPositionProgressBarDrag, OnPositionProgressPointerUp);
        Tempo = new(OnTempoBarPointerDown, OnTempoBarDrag, OnTempoBarPointerUp);
    }

    /// <summary>To an earlier place of the song.</summary>
    public event Action? JumpingBack;

    /// <summary>Once a change is over.</summary>
    public event Action<float>? PositionChanged;

    /// <summary>In beats a minute.</summary>
    public event Action<float>? TempoChanged;

    public TirrookeSongProgress Progress { get; }

    public TirrookeTempo Tempo { get; }

    /// <summary>None while no song is open.</summary>
    public ITransportControl? Transport
    {
        get;
        set
        {
            // The finger holds the place of the song before.
            IsDragged = false;
            field = value;
        }
    }

    /// <summary>As it was set or seen last.</summary>
    public float Position { get; private set; }

    /// <summary>In per cent of the song's own.</summary>
    public float NormalizedTempo { get; private set; } = SongCheckpoint.Start.NormalizedTempo;

    /// <summary>A finger holds the position.</summary>
    public bool IsDragged { get; private set; }

    /// <summary>What lies on the way to another place is passed over.</summary>
    public bool IsJumping { get; private set; }

    /// <summary>Less than a measure is left.</summary>
    public bool IsSongEnding => Transport is { } transport && transport.Duration - Position < 1;

    /// <summary>How much of the song was played and not passed over, of 1.</summary>
    public float PlayedShare => _playedMeasures.Count / Math.Max(1, Transport?.Duration ?? 0);

    /// <summary>As played, in this round. Whoever goes back for a difficult bar still plays the same one.</summary>
    public bool HasCounted { get; set; }

    public SongCheckpoint Checkpoint => new(Position, NormalizedTempo)
    {
        HasCounted = HasCounted, PlayedMeasures = [.. _playedMeasures],
    };

    /// <summary>Another song is there. Its controls show that tempo once they know its recordings.</summary>
    public void Prepare(SongCheckpoint begin, IKaraokeContent content)
    {
        (Position, NormalizedTempo) = begin;
        HasCounted = begin.HasCounted;
        Progress.SetContent(content);
        _playedMeasures.Clear();
        _playedMeasures.UnionWith(begin.PlayedMeasures);
    }

    /// <summary>The song goes to where it is to begin.</summary>
    public void SyncSongPosition()
    {
        JumpTo(Position);
        if (Tempo.CurrentTempoLevel.Tempo == (int?)Transport?.Tempo)
            return;
        Transport?.BeginTempoChange();
        OnTempoBarDrag();
        Transport?.EndTempoChange();
    }

    /// <summary>As the song goes on by itself.</summary>
    public void Follow(float position)
    {
        Position = position;
        if (Transport is not { Transporting: true })
            return;
        Progress.SetSongPosition(position);
        _playedMeasures.Add((int)position);
    }

    public void Rewind() => Jump(Progress.GetRewindPosition());

    public void Skip() => Jump(Progress.GetSkipAheadPosition());

    /// <summary>For another round.</summary>
    public void RewindToStart()
    {
        _playedMeasures.Clear();
        JumpTo(0);
    }

    public void BeginPositionChange() => Transport?.BeginPositionChange();

    public void UpdatePositionChange(float position)
    {
        if (position < Position)
            JumpingBack?.Invoke();
        Position = position;
        Progress.SetSongPosition(position);
        IsJumping = true;
        Transport?.UpdatePositionChange(position);
        IsJumping = false;
    }

    public void EndPositionChange()
    {
        Transport?.EndPositionChange();
        PositionChanged?.Invoke(Position);
    }

    /// <summary>A count-in makes way for the place that the learner wants to hear.</summary>
    private void OnPositionProgressPointerDown()
    {
        if (Transport is { } transport)
        {
            IsDragged = true;
            _wasPlaying = transport.Transporting || transport.Counting;
            transport.Counting = false;
            transport.Transporting = false;
            BeginPositionChange();
        }

        OnPositionProgressBarDrag();
    }

    /// <summary>The bar shows where the song is, also to a finger that can't move it.</summary>
    private void OnPositionProgressBarDrag()
    {
        if (IsDragged)
            UpdatePositionChange(Progress.ChosenPosition);
        else
            Progress.SetSongPosition(Position);
    }

    private void OnPositionProgressPointerUp()
    {
        if (!IsDragged || Transport is not { } transport)
            return;
        IsDragged = false;
        UpdatePositionChange(Progress.ChosenPosition);
        EndPositionChange();
        if (_wasPlaying && !IsSongEnding)
            transport.Transporting = true;
    }

    private void OnTempoBarPointerDown()
    {
        Transport?.BeginTempoChange();
        OnTempoBarDrag();
    }

    private void OnTempoBarDrag() => Transport?.UpdateTempoChange(Tempo.CurrentTempoLevel.Tempo);

    private void OnTempoBarPointerUp()
    {
        OnTempoBarDrag();
        NormalizedTempo = Tempo.CurrentTempoLevel.Percents;
        Transport?.EndTempoChange();
        Tempo.Shake();
        TempoChanged?.Invoke(Tempo.CurrentTempoLevel.Tempo);
        Log.Message($"[KaraokeViewContent] OnTempoBarPointerUp NormalizedTempo: {NormalizedTempo}");
    }

    private void Jump(float position)
    {
        if (!IsDragged && Transport is { Counting: false })
            JumpTo(position);
    }

    private void JumpTo(float position)
    {
        BeginPositionChange();
        UpdatePositionChange(position);
        EndPositionChange();
    }
}

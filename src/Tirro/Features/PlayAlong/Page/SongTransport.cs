namespace Tirro.PlayAlong;

/// <summary>Controls the position and the tempo of the song. Positions are in measures.</summary>
internal sealed class SongTransport
{
    /// <summary>The measures that were played, in order. Skipped ones are missing, and repeated ones are there several
    /// times.</summary>
    private readonly List<int> _playedMeasures = [];

    public SongTransport()
    {
        Progress = new(OnPositionProgressPointerDown, OnPositionProgressBarDrag, OnPositionProgressPointerUp);
        Tempo = new(OnTempoBarPointerDown, OnTempoBarDrag, OnTempoBarPointerUp);
    }

    /// <summary>Raised before a jump.</summary>
    public event Action? Jumping;

    /// <summary>Raised with the new position after a jump.</summary>
    public event Action<float>? PositionChanged;

    /// <summary>Raised with the new tempo, in beats a minute.</summary>
    public event Action<float>? TempoChanged;

    public TirrookeSongProgress Progress { get; }

    public TirrookeTempo Tempo { get; }

    /// <summary>The transport of the open song; null while there is none.</summary>
    public ITransportControl? Transport
    {
        get;
        set
        {
            // Ends a drag, since the slider was held at a position of the previous song.
            IsDragged = ContinuesAfterDrag = false;
            field = value;
        }
    }

    /// <summary>The last position that was set or reported.</summary>
    public float Position { get; private set; }

    /// <summary>The tempo, in per cent of the song's original.</summary>
    public float NormalizedTempo { get; private set; } = SongCheckpoint.Start.NormalizedTempo;

    /// <summary>Whether a finger holds the slider.</summary>
    public bool IsDragged { get; private set; }

    /// <summary>Whether the song goes on when the slider is released.</summary>
    public bool ContinuesAfterDrag { get; set; }

    /// <summary>Whether the song is jumping to another position. Chords in between aren't due then.</summary>
    public bool IsJumping { get; private set; }

    /// <summary>Whether less than a measure is left.</summary>
    public bool IsSongEnding => Transport is { } transport && transport.Duration - Position < 1;

    /// <summary>The length of the song in measures; 1 while there is none.</summary>
    public float Duration => Math.Max(1, Transport?.Duration ?? 0);

    /// <summary>The share of the song that was played, from 0 to 1. Skipped measures don't count.</summary>
    public float PlayedShare => _playedMeasures.Distinct().Count() / Duration;

    /// <summary>The number of played measures, as a share of the song's. Repeated ones count each time.</summary>
    public float PracticedShare => _playedMeasures.Count / Duration;

    /// <summary>Whether the song has counted as played. Jumping back doesn't reset it.</summary>
    public bool IsCountedAsPlayed { get; set; }

    public SongCheckpoint Checkpoint => new(Position, NormalizedTempo)
    {
        IsCountedAsPlayed = IsCountedAsPlayed, PlayedMeasures = [.. _playedMeasures],
    };

    /// <summary>Prepares the controls for another song. Its tempo is shown once its recordings are known.</summary>
    public void Prepare(SongCheckpoint checkpoint, IKaraokeContent content)
    {
        (Position, NormalizedTempo) = checkpoint;
        IsCountedAsPlayed = checkpoint.IsCountedAsPlayed;
        Progress.SetContent(content);
        _playedMeasures.Clear();
        _playedMeasures.AddRange(checkpoint.PlayedMeasures);
    }

    /// <summary>Moves the song to the position and the tempo that were prepared.</summary>
    public void SyncSongPosition()
    {
        JumpTo(Position);
        if (Tempo.CurrentTempoLevel.Tempo == (int?)Transport?.Tempo)
            return;
        Transport?.BeginTempoChange();
        OnTempoBarDrag();
        Transport?.EndTempoChange();
    }

    /// <summary>Updates the position while the song plays.</summary>
    public void UpdatePlayingPosition(float position)
    {
        Position = position;
        if (Transport is not { Transporting: true })
            return;
        Progress.SetSongPosition(position);
        if (_playedMeasures is not [.., var last] || last != (int)position)
            _playedMeasures.Add((int)position);
    }

    /// <summary>Jumps back by ten seconds.</summary>
    public void Rewind() => JumpByButton(Progress.GetRewindPosition());

    /// <summary>Jumps forward by ten seconds.</summary>
    public void Skip() => JumpByButton(Progress.GetSkipAheadPosition());

    /// <summary>Returns to the start, to play the song again.</summary>
    public void RewindToStart()
    {
        _playedMeasures.Clear();
        JumpTo(0);
    }

    public void BeginPositionChange() => Transport?.BeginPositionChange();

    public void UpdatePositionChange(float position)
    {
        Jumping?.Invoke();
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

    /// <summary>Begins a jump. It ends the count-in, and stops the song until the slider is released.</summary>
    private void OnPositionProgressPointerDown()
    {
        if (Transport is { } transport)
        {
            IsDragged = true;
            ContinuesAfterDrag = transport.Transporting || transport.Counting;
            transport.Counting = false;
            transport.Transporting = false;
            BeginPositionChange();
        }

        OnPositionProgressBarDrag();
    }

    /// <summary>Moves the song with the slider. If it can't be moved, the slider returns to the song's
    /// position.</summary>
    private void OnPositionProgressBarDrag()
    {
        if (IsDragged)
            UpdatePositionChange(Progress.UpdateSongPosition());
        else
            Progress.SetSongPosition(Position);
    }

    private void OnPositionProgressPointerUp()
    {
        if (!IsDragged || Transport is not { } transport)
            return;
        IsDragged = false;
        UpdatePositionChange(Progress.UpdateSongPosition());
        EndPositionChange();
        if (ContinuesAfterDrag && !IsSongEnding)
            transport.Transporting = true;
        ContinuesAfterDrag = false;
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

    /// <summary>Jumps by a button. It does nothing while a finger holds the slider, or during the count-in.</summary>
    private void JumpByButton(float position)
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

namespace Tirro.PlayAlong;

/// <summary>Shows the bars of a song, one below the other, and scrolls them as they are played.</summary>
internal sealed class TirroKaraokeScrollingPlayback : ScrollingPlayback<TirroKaraokePlayerBar>
{
    private static readonly AnimationSettings Settings = new()
    {
        TransitionDuration = 0.4f, TransitionOffset = 0.375f, SpawnRowAlpha = 1, NextRowAlpha = 1, DespawnRowAlpha = 1,
        Curve = Ease.InOutQuad,
    };

    /// <summary>A position before the count-in, at which no dot is filled.</summary>
    private const float BeforeCountIn = -2;

    private readonly List<TirroKaraokePlayerBar> _activeItems = [];
    private ScrollingPlaybackAnimation<TirroKaraokePlayerBar>? _scroller;
    private IKaraokeContent? _content;

    /// <summary>The current chord, once it was heard; null before.</summary>
    private (int Section, int Chord)? _acceptedChord;
    private float _lastCountingPosition;
    private bool _isScrubbing;
    private bool _hasLoggedActivateError;
    private bool _hasLoggedUpdateError;

    /// <summary>Raised with the current chord, and the next one that differs from it.</summary>
    public event Action<IKaraokeContentChord?, IKaraokeContentChord?>? ChordsChanged;

    public IKaraokeContent? Content
    {
        get => _content;
        set
        {
            _content = value;
            OnContentChanged(value);
        }
    }

    /// <summary>How the song is strummed or picked; null while none is loaded.</summary>
    public SongStrumming? Strumming { private get; set; }

    /// <summary>The last chord that has begun: the index of its section, and its index there.</summary>
    public (int Section, int Chord) ActiveChord { get; private set; }

    /// <summary>The next chord that begins; (0, 0) after the last one.</summary>
    public (int Section, int Chord) NextChord { get; private set; }

    protected override ScrollingPlaybackAnimation<TirroKaraokePlayerBar> Scroller => _scroller ??=
        new(Container, GetRowPositions)
        {
            Settings = Settings, CreateItem = static () => new(RowMetrics.Current), ActivateItem = TryActivateItem,
            DeactivateItem = (_, row) => _activeItems.Remove(row), UpdateItem = TryUpdateItem,
        };

    /// <summary>Shows the rows of a song from its current position.</summary>
    public void OnContentChanged(IKaraokeContent? newContent)
    {
        _acceptedChord = null;
        Transport = newContent?.Transport;
        if (newContent is not null)
            RefreshActiveChords(newContent.Transport.Position, force: true);
    }

    /// <summary>Marks the current chord as heard.</summary>
    public void OnCorrectChordDetected()
    {
        _acceptedChord = ActiveChord;
        foreach (var bar in _activeItems)
            bar.OnCorrectChordDetected(ActiveChord);
    }

    protected override IEnumerable<PlaybackAnimator.State> States()
    {
        var sections = _content?.Sections ?? [];
        return Scroller.States(sections.Count, i => sections[i].Position);
    }

    protected override void ConnectTransport()
    {
        base.ConnectTransport();
        if (Transport is not { } transport)
            return;
        transport.OnUpdateCounting += UpdateCounting;
        transport.OnEndCounting += ShowCounting;
        transport.OnBeginPosition += BeginScrubbing;
        transport.OnUpdatePosition += Scrub;
        transport.OnEndPosition += EndScrubbing;
        RefreshActiveChords(transport.Position, force: true);
    }

    protected override void DisconnectTransport()
    {
        if (Transport is { } transport)
        {
            transport.OnUpdateCounting -= UpdateCounting;
            transport.OnEndCounting -= ShowCounting;
            transport.OnBeginPosition -= BeginScrubbing;
            transport.OnUpdatePosition -= Scrub;
            transport.OnEndPosition -= EndScrubbing;
        }

        base.DisconnectTransport();
    }

    /// <summary>Returns the positions of the rows. New rows appear so far below the window that the chords above them
    /// are hidden, too.</summary>
    private PlaybackBarPositions GetRowPositions()
    {
        var positions = BarPositions();
        var metrics = RowMetrics.Current;
        var spawnLocation = -(Container.Parent?.Rect.Height ?? 0) - metrics.BeatLineHeight - metrics.MarkerSize;
        return positions with { SpawnLocation = Math.Min(positions.SpawnLocation, spawnLocation) };
    }

    private void TryActivateItem(int index, TirroKaraokePlayerBar bar)
    {
        try
        {
            ActivateItem(index, bar);
        }
        catch (Exception error)
        {
            LogError(error, isNew: !_hasLoggedActivateError);
            _hasLoggedActivateError = true;
        }
    }

    private void TryUpdateItem(int index, TirroKaraokePlayerBar bar, float position, float transitionPhase)
    {
        try
        {
            UpdateItem(bar, position, transitionPhase);
        }
        catch (Exception error)
        {
            LogError(error, isNew: !_hasLoggedUpdateError);
            _hasLoggedUpdateError = true;
        }
    }

    /// <summary>Logs an error of a bar, only the first time, since it could repeat every frame. Other bars
    /// continue.</summary>
    private void LogError(Exception error, bool isNew = true)
    {
        if (isNew)
            Log.Error($"Karaoke playback exception, song id: {_content?.SongId}\n{error}");
    }

    private void ActivateItem(int index, TirroKaraokePlayerBar bar)
    {
        _activeItems.Add(bar);
        if (_content is not { } content)
            return;
        var section = content.Sections[index];
        if (section.Lyrics.Count >= TirroKaraokeScrollingPlaybackLyrics.MaxChunks)
        {
            Log.Warning(
                $"[track] Karaoke playback issue, too many lyrics chunks: {section.Lyrics.Count}, " +
                $"section index: {index}, song id: {content.SongId}");
        }

        bar.Show(index, section, content.TimeSignature, SignsOf(content, index));
        bar.TransitionPhase = 0;
        bar.Invisible = section is { Chords: [], Lyrics: [] } && index == content.Sections.Count - 1;
        bar.Position = BeforeCountIn;
        bar.HighlightChords(ActiveChord, NextChord);
        // The rows are rebuilt when the window changes its shape.
        if (_acceptedChord == ActiveChord)
            bar.OnCorrectChordDetected(ActiveChord);
    }

    /// <summary>Returns the strokes or strings to show in a bar. The count-in has none, and the last chord is strummed
    /// once.</summary>
    private IReadOnlyList<string> SignsOf(IKaraokeContent content, int index)
    {
        var section = content.Sections[index];
        if (Strumming is not { } strumming || section.Position < 0)
            return [];
        var signs = strumming.GetSigns((int)section.Position, section.TimeSignature ?? content.TimeSignature);
        return content.Sections.Skip(index + 1).Any(static later => later.Chords.Count > 0) ? signs
            : [.. signs.Select(static (_, i) => i == 0 ? SongStrumming.DownIcon : "")];
    }

    private void UpdateItem(TirroKaraokePlayerBar bar, float position, float transitionPhase)
    {
        var isCounting = Transport is { Counting: true };
        // Before the song begins, no beat is filled.
        bar.Position = isCounting ? _lastCountingPosition
            : position < PlayState.StartTolerance && Transport is { Transporting: false } ? BeforeCountIn : position;
        if (position > 0 && !isCounting)
            RefreshActiveChords(position, force: false);
        bar.TransitionPhase = transitionPhase;
    }

    private void RefreshActiveChords(float position, bool force)
    {
        if (_isScrubbing && !force || _content is not { Sections: { Count: > 0 } sections })
            return;
        var (active, next) = ChordsAt(sections, position);
        if (!force && active == ActiveChord && next == NextChord)
            return;
        if (active != ActiveChord)
            _acceptedChord = null;
        ActiveChord = active;
        NextChord = next;
        foreach (var bar in _activeItems)
            bar.HighlightChords(active, next);
        // During the count-in, the first chord is shown as the current one.
        var (section, chord) = sections[active.Section].Position < 0 ? next : active;
        if (sections[section].Position < 0)
            return;
        var played = sections[section].Chords.ElementAtOrDefault(chord);
        ChordsChanged?.Invoke(played, FindDifferentChord(sections, (section, chord), played?.Id));
    }

    /// <summary>Finds the current and the next chord. A chord lasts until the next one, over any number of bars. Beats
    /// of the count-in are never next.</summary>
    private static ((int Section, int Chord) Active, (int Section, int Chord) Next) ChordsAt(
        IReadOnlyList<IKaraokeContentSection> sections, float position)
    {
        // The first section is the count-in, at -1. Its first beat, (0, 0), also stands for no chord.
        var currentSection = Math.Clamp((int)MathF.Floor(position) + 1, 0, sections.Count - 1);
        (int Section, int Chord) active = default, next = default;
        for (var section = currentSection; section >= 0 && active == default; section--)
        {
            for (var chord = sections[section].Chords.Count - 1; chord >= 0 && active == default; chord--)
            {
                if (position >= sections[section].Chords[chord].Position)
                    active = (section, chord);
            }
        }

        for (var section = Math.Max(1, currentSection); section < sections.Count && next == default; section++)
        {
            for (var chord = 0; chord < sections[section].Chords.Count && next == default; chord++)
            {
                if (position < sections[section].Chords[chord].Position)
                    next = (section, chord);
            }
        }

        return (active, next);
    }

    /// <summary>Finds the first chord from an index on that differs from the current one.</summary>
    private static IKaraokeContentChord? FindDifferentChord(
        IReadOnlyList<IKaraokeContentSection> sections, (int Section, int Chord) from, string? id)
    {
        for (var section = from.Section; section < sections.Count; section++)
        {
            for (var chord = section == from.Section ? from.Chord : 0; chord < sections[section].Chords.Count; chord++)
            {
                if (sections[section].Chords[chord].Id != id)
                    return sections[section].Chords[chord];
            }
        }

        return null;
    }

    private void UpdateCounting(float position)
    {
        if (position > -1)
            ShowCounting(position);
    }

    /// <summary>Shows the position during the count-in, from -1 to 0 measures.</summary>
    private void ShowCounting(float position)
    {
        _lastCountingPosition = position;
        try
        {
            foreach (var bar in _activeItems)
                bar.Position = position;
            RefreshActiveChords(position, force: false);
        }
        catch (Exception error)
        {
            LogError(error);
        }
    }

    private void BeginScrubbing(float position) => _isScrubbing = true;

    private void Scrub(float position) => RefreshActiveChords(position, force: true);

    private void EndScrubbing(float position)
    {
        RefreshActiveChords(position, force: true);
        _isScrubbing = false;
    }
}

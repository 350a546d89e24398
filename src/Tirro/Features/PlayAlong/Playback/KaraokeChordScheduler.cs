namespace Tirro.PlayAlong;

/// <summary>Raises events when a chord of the song comes, begins and ends. Empty bars count as rests.</summary>
public sealed class KaraokeChordScheduler : KaraokePlaybackModel
{
    /// <summary>The maximum distance, in measures, at which a jump that lands before a chord counts as a jump to that
    /// chord.</summary>
    private const float JumpTolerance = 0.02f;

    private readonly List<IKaraokeContentChord> _chords = [];
    private IKaraokeContent? _content;

    /// <summary>The index of the next chord.</summary>
    private int? _upcomingIndex;

    /// <summary>The index of the chord that has begun last.</summary>
    private int? _currentIndex;

    /// <summary>Called with the next chord when the one before it has begun.</summary>
    public Action<IKaraokeContentChord>? OnWillEnterChord { get; set; }

    /// <summary>Called with a chord that has begun.</summary>
    public Action<IKaraokeContentChord>? OnDidEnterChord { get; set; }

    /// <summary>Called with a chord that has ended.</summary>
    public Action<IKaraokeContentChord>? OnDidExitChord { get; set; }

    /// <summary>How much later every chord begins, in measures.</summary>
    public float ChordPositionOffset { get; set; }

    /// <summary>The song to follow. Set each song only once, since its chords are extended here.</summary>
    public IKaraokeContent? Content
    {
        get => _content;
        set
        {
            if (_content is not null)
            {
                _chords.Clear();
                _upcomingIndex = _currentIndex = null;
                Transport = null;
            }

            _content = value;
            if (value is null)
                return;
            AddChords(value.Sections);
            Transport = value.Transport;
        }
    }

    /// <summary>Waits for the next chord, at the end of every frame.</summary>
    public override IEnumerator<Wait> Update()
    {
        while (_upcomingIndex is { } upcoming)
        {
            if (Transport?.Position >= _chords[upcoming].Position + ChordPositionOffset)
                TransitionToNode(upcoming + 1 < _chords.Count ? upcoming + 1 : null);
            else
                yield return Wait.EndOfFrame;
        }
    }

    public override void ChangeToPosition(float position)
    {
        if (_chords.Count == 0)
            return;
        var target = Math.Max(0, position - ChordPositionOffset);
        var index = _upcomingIndex ?? 0;
        // Searches in one direction only, since rounding can leave a gap between two chords.
        while (index > 0 && target < _chords[index].Position)
            index--;
        while (index < _chords.Count && target > _chords[index].Position + _chords[index].Duration)
            index++;
        if (index + 1 < _chords.Count && target >= _chords[index + 1].Position - JumpTolerance)
            index++;
        TransitionToNode(index < _chords.Count ? index : null);
    }

    private void TransitionToNode(int? next)
    {
        if (next == _upcomingIndex)
            return;
        var previous = _currentIndex;
        var entered = _upcomingIndex;
        _currentIndex = _upcomingIndex;
        _upcomingIndex = next;
        Notify(OnDidExitChord, previous);
        Notify(OnDidEnterChord, entered);
        Notify(OnWillEnterChord, next);
    }

    private void Notify(Action<IKaraokeContentChord>? handler, int? chordIndex)
    {
        if (chordIndex is { } index && index < _chords.Count)
            handler?.Invoke(_chords[index]);
    }

    private void AddChords(IReadOnlyList<IKaraokeContentSection> sections)
    {
        IKaraokeContentChord? previous = null;
        for (var i = 0; i < sections.Count; i++)
        {
            var section = sections[i];
            if (section.Chords.Count == 0)
                _chords.Add(new Rest(section.Position, section.Duration));
            foreach (var chord in section.Chords)
            {
                // The last chord of a bar lasts until the first of the next bar. The count-in ends before the song.
                if (chord == section.Chords[^1] && section.Position >= 0
                    && sections.ElementAtOrDefault(i + 1) is { Chords: [var first, ..] } next)
                {
                    chord.Duration += first.Position - next.Position;
                }

                if (chord == section.Chords[0] && previous is not null && chord.Position > section.Position
                    && chord.Position > previous.Position + previous.Duration)
                {
                    _chords.Add(new Rest(section.Position, chord.Position - section.Position));
                }

                _chords.Add(chord);
                previous = chord;
            }
        }
    }

    /// <summary>A time without a chord.</summary>
    private sealed class Rest(float position, float duration) : IKaraokeContentChord
    {
        public string? Id => null;

        public float Position => position;

        public float Duration { get; set; } = duration;
    }
}

using Tirro.PlayAlong;

namespace Spare;

/// <summary>A simple view of a song, without beats: chords, lyrics, and a marker that moves through each bar.</summary>
internal sealed class KaraokeScrollingPlayback : ScrollingPlayback<KaraokeScrollingPlaybackSection>
{
    private const float SwiperY = 35;

    /// <summary>How long a chord is emphasised after it was struck, in seconds.</summary>
    private const float AttackSeconds = 0.75f;

    private readonly RectNode[] _swipers = [Swiper(), Swiper()];
    private ScrollingPlaybackAnimation<KaraokeScrollingPlaybackSection>? _scroller;
    private IKaraokeContent? _content;

    public IKaraokeContent? Content
    {
        get => _content;
        set
        {
            _content = value;
            Transport = value?.Transport;
        }
    }

    protected override ScrollingPlaybackAnimation<KaraokeScrollingPlaybackSection> Scroller => _scroller ??=
        new(Container, BarPositions)
        {
            CreateItem = static () => new(),
            ActivateItem = (i, row) => row.Show(i, _content!.Sections[i], Container.Rect.Width),
            UpdateItem = UpdateItem, DeactivateItem = static (_, row) => ResetPhases(row),
        };

    /// <summary>Returns how much of the emphasis of a chord has passed, from 0 to 1, or 0 if it isn't emphasised.
    /// Positions are in bars, and the tempo is in beats per minute.</summary>
    public static float GetAttackPhase(float position, float chord, float tempo, float beatsPerMeasure)
    {
        var attackLength = tempo * AttackSeconds / (beatsPerMeasure * 60);
        return position >= chord && position < chord + attackLength ? (position - chord) / attackLength : 0;
    }

    protected override IEnumerable<PlaybackAnimator.State> States()
    {
        var sections = _content?.Sections ?? [];
        return Scroller.States(sections.Count, i => sections[i].Position);
    }

    protected override void StartStep()
    {
        base.StartStep();
        for (var i = 0; i < _swipers.Length; i++)
        {
            Container.Add(new SceneObject($"Swiper {i}")
            {
                _swipers[i], new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("playhead") },
            });
        }
    }

    /// <summary>Moves the markers. They are one width apart, so that one of them is always visible.</summary>
    protected override void UpdateStep()
    {
        if (_content is not { Transport.Position: var position })
            return;
        var phase = position - MathF.Floor(position);
        for (var i = 0; i < _swipers.Length; i++)
            _swipers[i].Position = new(Container.Rect.Width * ((phase < 0.5f ? phase : phase - 1) + i), SwiperY);
    }

    private void UpdateItem(int index, KaraokeScrollingPlaybackSection row, float position, float transitionPhase)
    {
        if (_content is not { } content)
            return;
        row.Lyrics.Phase = position - MathF.Floor(position);
        var chords = content.Sections[index].Chords;
        for (var i = 0; i < chords.Count; i++)
        {
            row.Chords[i].Phase = content.Transport.Transporting
                ? GetAttackPhase(position, chords[i].Position, content.Transport.Tempo, content.BeatsPerMeasure) : 0;
        }
    }

    private static void ResetPhases(KaraokeScrollingPlaybackSection row)
    {
        row.Lyrics.Phase = 0;
        row.Chords.ResetPhases();
    }

    private static RectNode Swiper() => new() { Anchor = new(0, 1), SizeDelta = new(3, 20) };
}

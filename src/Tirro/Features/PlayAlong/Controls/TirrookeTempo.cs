using Modules.Content.Music;
using Tirro.UI;

namespace Tirro.PlayAlong;

/// <summary>A tempo in which a song was recorded: in beats a minute, and in per cent of the song's own.</summary>
internal sealed record TempoLevel(int Tempo, int Percents)
{
    /// <summary>Before a song is there.</summary>
    public static TempoLevel None { get; } = new(0, 0);
}

/// <summary>Chooses among the tempos in which a song was recorded. The slowest one is at the beginning of the
/// bar.</summary>
internal sealed class TirrookeTempo
{
    private const int WholeTempo = 100;

    private readonly TempoBar _bar;
    private readonly Action _taken, _moved, _released;
    private List<TempoLevel> _levels = [];

    public TirrookeTempo(Action taken, Action moved, Action released)
    {
        (_taken, _moved, _released) = (taken, moved, released);
        _bar = new(Move);
        Slider.EditBegan.AddListener(taken);
        Slider.EditEnded.AddListener(Release);
    }

    public SceneObject Object => _bar.Object;

    public TempoLevel CurrentTempoLevel { get; private set; } = TempoLevel.None;

    /// <summary>Offers the recordings of one kind, and chooses the one that is nearest to the wanted per
    /// cent.</summary>
    public void InitTempoLevels(IReadOnlyList<ISongStream> streams, SongStreamVersion version, float normalizedTempo)
    {
        _levels =
        [
            .. streams.Where(stream => stream.SongStreamVersion == version)
                .Select(static stream => new TempoLevel(stream.Tempo, (int)MathF.Round(stream.Speed * WholeTempo)))
                .OrderByDescending(static level => level.Tempo),
        ];
        CurrentTempoLevel = FindClosestTempoLevel(normalizedTempo);
        Show();
    }

    /// <summary>Of two that are equally near, the slower one.</summary>
    public TempoLevel FindClosestTempoLevel(float percents) =>
        _levels.AsEnumerable().Reverse().MinBy(level => Math.Abs(level.Percents - percents))
        ?? TempoLevel.None;

    public void Shake() => _bar.Label.Shake();

    private Slider Slider => _bar.Slider;

    private int Slowest => _levels is [.., var last] ? last.Percents : WholeTempo;

    /// <summary>A key goes on to the next level, which may lie further away than its step.</summary>
    private void Move()
    {
        if (_levels.Count == 0)
            return;
        if (Slider.IsHeld)
        {
            Choose(FindClosestTempoLevel(float.Lerp(Slowest, WholeTempo, Slider.Part)));
            _moved();
            return;
        }

        StepBy(Slider.Part < PartOf(CurrentTempoLevel) ? 1 : -1);
    }

    /// <summary>Slower ones come later.</summary>
    private void StepBy(int step)
    {
        _taken();
        Choose(_levels[Math.Clamp(_levels.IndexOf(CurrentTempoLevel) + step, 0, _levels.Count - 1)]);
        Release();
    }

    private void Release()
    {
        Show();
        _released();
    }

    private void Choose(TempoLevel level)
    {
        CurrentTempoLevel = level;
        _bar.Label.SetTempoLabel(level.Tempo, $"bpm · {level.Percents}%");
    }

    private void Show()
    {
        Choose(CurrentTempoLevel);
        Slider.SetWithoutEvent(PartOf(CurrentTempoLevel));
    }

    /// <summary>With a single level there is nothing to choose.</summary>
    private float PartOf(TempoLevel level) =>
        Slowest == WholeTempo ? 1 : (float)(level.Percents - Slowest) / (WholeTempo - Slowest);
}

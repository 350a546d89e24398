using Modules.Content.Music;
using Tirro.UI;

namespace Tirro.PlayAlong;

/// A tempo in which a song was recorded: in beats a minute, and in per cent of the song's own.
internal sealed record TempoLevel(int Tempo, int Percents)
{
    /// Before a song is there.
    public static TempoLevel None { get; } = new(0, 0);
}

/// Chooses among the tempos in which a song was recorded. The slowest one is at the beginning of the bar.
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

    /// Offers the recordings of one kind, and chooses the one that is nearest to the wanted per cent.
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

    /// Of two that are equally near, the slower one.
    public TempoLevel FindClosestTempoLevel(float percents) =>
        _levels.AsEnumerable().Reverse().MinBy(level => Math.Abs(level.Percents - percents))
        ?? TempoLevel.None;

    public void Shake() => _bar.Shake();

    private Slider Slider => _bar.Slider;

    private int Slowest => _levels is [.., var last] ? last.Percents : WholeTempo;

    /// A key goes on to the next level, which may lie further away than its step.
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

    /// Slower ones come later.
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
        _bar.Show(level.Tempo, $"bpm · {level.Percents}%");
    }

    private void Show()
    {
        Choose(CurrentTempoLevel);
        Slider.SetWithoutEvent(PartOf(CurrentTempoLevel));
    }

    /// With a single level there is nothing to choose.
    private float PartOf(TempoLevel level) =>
        Slowest == WholeTempo ? 1 : (float)(level.Percents - Slowest) / (WholeTempo - Slowest);
}

using Modules.Content.Music;
using Orvo.Core.Container;
using Tirro.UI;

namespace Tirro.PlayAlong;

/// <summary>A tempo in which a song was recorded: in beats a minute, and in per cent of the song's own.</summary>
internal sealed record TempoLevel(int Tempo, int Percents)
{
    /// <summary>Before a song is there.</summary>
    public static TempoLevel None { get; } = new(0, 0);
}

/// <summary>Chooses among the tempos in which a song was recorded. The bar stands for no tempo at all to the song's
/// own, so that even the slowest one has half of it.</summary>
internal sealed class TirrookeTempo
{
    private const int FullTempoPercent = 100;

    /// <summary>In per cent of the bar.</summary>
    private static readonly FloatRange TempoPauseSliderRange = new(50, FullTempoPercent);

    /// <summary>In per cent of the song's tempo. It begins with the slowest recording.</summary>
    private readonly FloatRange _tempoPauseValueRange = new(50, FullTempoPercent);

    private readonly TempoBar _bar;
    private readonly Action _onPressed;
    private readonly Action _onDragged;
    private readonly Action _onReleased;
    private List<TempoLevel> _levels = [];

    public TirrookeTempo(Action taken, Action moved, Action released)
    {
        _onPressed = taken;
        _onDragged = moved;
        _onReleased = released;
        _bar = new(OnSliderChanged);
        Slider.EditBegan.AddListener(taken);
        Slider.EditEnded.AddListener(Release);
    }

    public SceneObject Object => _bar.Object;

    public TempoLevel CurrentTempoLevel { get; private set; } = TempoLevel.None;

    /// <summary>Where the current tempo stands, in per cent of the bar.</summary>
    public float SliderValue =>
        ConvertFromRangeToRange(CurrentTempoLevel.Percents, _tempoPauseValueRange, TempoPauseSliderRange);

    /// <summary>Offers the recordings of one kind, and chooses the one that is nearest to the wanted per
    /// cent.</summary>
    public void InitTempoLevels(IReadOnlyList<ISongStream> streams, SongStreamVersion version, float normalizedTempo)
    {
        _levels =
        [
            .. streams.Where(stream => stream.SongStreamVersion == version)
                .Select(static stream =>
                    new TempoLevel(stream.Tempo, (int)MathF.Round(stream.Speed * FullTempoPercent)))
                .OrderByDescending(static level => level.Tempo),
        ];
        CurrentTempoLevel = FindClosestTempoLevel(normalizedTempo);
        _tempoPauseValueRange.Begin = _levels is [.., var slowest] ? slowest.Percents : FullTempoPercent;
        RefreshTempoDisplay();
    }

    /// <summary>Of two that are equally near, the slower one.</summary>
    public TempoLevel FindClosestTempoLevel(float percents) =>
        _levels.AsEnumerable().Reverse().MinBy(level => Math.Abs(level.Percents - percents))
        ?? TempoLevel.None;

    /// <summary>Where a value of one range lies in the other. Where the first has no length, that is the end.</summary>
    public static float ConvertFromRangeToRange(float value, FloatRange from, FloatRange to) =>
        from.Length == 0 ? to.End : to.Begin + (from.Clamp(value) - from.Begin) * to.Length / from.Length;

    public void Shake() => _bar.Label.Shake();

    private Slider Slider => _bar.Slider;

    /// <summary>A key goes on to the next level, which may lie further away than its step.</summary>
    private void OnSliderChanged()
    {
        if (_levels.Count == 0)
            return;
        if (Slider.IsHeld)
        {
            UpdateTempoBar();
            _onDragged();
            return;
        }

        StepBy(Slider.Part < SliderValue / FullTempoPercent ? 1 : -1);
    }

    /// <summary>Slower ones come later.</summary>
    private void StepBy(int step)
    {
        _onPressed();
        Choose(_levels[Math.Clamp(_levels.IndexOf(CurrentTempoLevel) + step, 0, _levels.Count - 1)]);
        Release();
    }

    /// <summary>The knob follows the finger, and the nearest tempo is chosen.</summary>
    private void UpdateTempoBar()
    {
        var percents = TempoPauseSliderRange.Clamp(Slider.Part * FullTempoPercent);
        Slider.SetWithoutEvent(percents / FullTempoPercent);
        Choose(FindClosestTempoLevel(percents));
    }

    private void Release()
    {
        RefreshTempoDisplay();
        _onReleased();
    }

    private void Choose(TempoLevel level)
    {
        CurrentTempoLevel = level;
        _bar.Label.SetTempoLabel(level.Tempo, $"bpm · {level.Percents}%");
    }

    private void RefreshTempoDisplay()
    {
        Choose(CurrentTempoLevel);
        Slider.SetWithoutEvent(SliderValue / FullTempoPercent);
    }
}

using Modules.Content.Music;
using Orvo.Core.Container;
using Tirro.UI;

namespace Tirro.PlayAlong;

/// <summary>A tempo in which a song was recorded, in beats a minute and in per cent of the original tempo.</summary>
internal sealed record TempoLevel(int Tempo, int Percents)
{
    /// <summary>Stands for the tempo while no song is loaded.</summary>
    public static TempoLevel None { get; } = new(0, 0);
}

/// <summary>The slider with which the learner chooses among the tempos in which a song was recorded. The slowest one
/// stands in the middle of the slider.</summary>
internal sealed class TirrookeTempo
{
    private const int FullTempoPercent = 100;

    /// <summary>The part of the slider that can be chosen, in per cent of its length.</summary>
    private static readonly FloatRange SliderRange = new(50, FullTempoPercent);

    /// <summary>The tempos from the slowest recording to the original, in per cent of the original.</summary>
    private readonly FloatRange _tempoRange = new(50, FullTempoPercent);

    private readonly TempoBar _bar;
    private readonly Action _onPressed;
    private readonly Action _onDragged;
    private readonly Action _onReleased;
    private List<TempoLevel> _levels = [];

    public TirrookeTempo(Action onPressed, Action onDragged, Action onReleased)
    {
        _onPressed = onPressed;
        _onDragged = onDragged;
        _onReleased = onReleased;
        _bar = new(OnSliderChanged);
        Slider.EditBegan.AddListener(onPressed);
        Slider.EditEnded.AddListener(Release);
    }

    public SceneObject Object => _bar.Object;

    public TempoLevel CurrentTempoLevel { get; private set; } = TempoLevel.None;

    /// <summary>The slider's position for the current tempo, in per cent of its length.</summary>
    public float SliderValue =>
        ConvertFromRangeToRange(CurrentTempoLevel.Percents, _tempoRange, SliderRange);

    /// <summary>Offers the recordings of one version, and chooses the tempo nearest to the selected
    /// percentage.</summary>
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
        _tempoRange.Begin = _levels is [.., var slowest] ? slowest.Percents : FullTempoPercent;
        RefreshTempoDisplay();
    }

    /// <summary>Finds the tempo nearest to some per cent of the original. Between two that are equally near it takes
    /// the slower one.</summary>
    public TempoLevel FindClosestTempoLevel(float percents) =>
        _levels.AsEnumerable().Reverse().MinBy(level => Math.Abs(level.Percents - percents))
        ?? TempoLevel.None;

    /// <summary>Maps a value from one range to another. If the first range has no length, it returns the end of the
    /// second.</summary>
    public static float ConvertFromRangeToRange(float value, FloatRange from, FloatRange to) =>
        from.Length == 0 ? to.End : to.Begin + (from.Clamp(value) - from.Begin) * to.Length / from.Length;

    public void Shake() => _bar.Label.Shake();

    private Slider Slider => _bar.Slider;

    /// <summary>Handles a move of the slider. A key press chooses the next recorded tempo, however far away that
    /// is.</summary>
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

        StepBy(Slider.Fraction < SliderValue / FullTempoPercent ? 1 : -1);
    }

    /// <summary>Chooses a neighbouring tempo. The levels run from fast to slow, so 1 is slower.</summary>
    private void StepBy(int step)
    {
        _onPressed();
        Choose(_levels[Math.Clamp(_levels.IndexOf(CurrentTempoLevel) + step, 0, _levels.Count - 1)]);
        Release();
    }

    /// <summary>Chooses the tempo nearest to the slider while a finger holds it.</summary>
    private void UpdateTempoBar()
    {
        var position = SliderRange.Clamp(Slider.Fraction * FullTempoPercent);
        Slider.SetWithoutEvent(position / FullTempoPercent);
        Choose(FindClosestTempoLevel(ConvertFromRangeToRange(position, SliderRange, _tempoRange)));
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

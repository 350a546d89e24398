using Modules.Content.Music;
using Tirro.UI;

namespace Tirro.PlayAlong;

/// Chooses among the tempos in which a song was recorded. The slowest one is at the beginning of the bar.
internal sealed class TirrookeTempo
{
    private const float LabelWidth = 114;
    private const float TempoSize = 16;
    private const int WholeTempo = 100;

    private readonly TextLabel _bpm = Words("Title 1", "text-primary");
    private readonly TextLabel _percents = Words("Caption 1", "text-secondary");
    private readonly SceneObject _label;
    private readonly Slider _slider;
    private readonly Action _taken, _moved, _released;
    private List<TempoLevel> _levels = [];

    public TirrookeTempo(Action taken, Action moved, Action released)
    {
        (_taken, _moved, _released) = (taken, moved, released);
        var slider = Sliders.Build(1, _ => Move(), Place.Inside(34, 0, LabelWidth + 12, 0), "grey/700");
        _slider = slider.Require<Slider>();
        _slider.EditBegan.AddListener(taken);
        _slider.EditEnded.AddListener(Release);
        _label = new("Tempo")
        {
            Place.Right(0, LabelWidth, 24), new HorizontalGroup { Alignment = new(1, 0.5f), Spacing = 4 },
            new SceneObject("Beats a minute") { _bpm }, new SceneObject("Percents") { _percents },
        };
        _bpm.Size = TempoSize;
        Object = new("Tempo bar") { Parts.Icon("tempo", Place.Left(0, 22, 22), "text-secondary"), slider, _label };
    }

    public SceneObject Object { get; }

    public TempoLevel CurrentTempoLevel { get; private set; }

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
        _levels.AsEnumerable().Reverse().MinBy(level => Math.Abs(level.Percents - percents));

    public bool CanSlowDown => _levels.IndexOf(CurrentTempoLevel) < _levels.Count - 1;

    /// To the next slower recording, if there is one.
    public void SlowDown() => StepBy(1);

    public void Shake()
    {
        Stage.Running.Tweens.Kill(_label.Rect);
        _label.Rect.Scale = Vector2.One;
        _label.Rect.TweenScale(1.1f, 0.1f).Repeat(2, LoopKind.BackAndForth);
    }

    private int Slowest => _levels is [.., var last] ? last.Percents : WholeTempo;

    /// A key goes on to the next level, which may lie further away than its step.
    private void Move()
    {
        if (_levels.Count == 0)
            return;
        if (_slider.State == ControlState.Pressed)
        {
            Choose(FindClosestTempoLevel(float.Lerp(Slowest, WholeTempo, _slider.Part)));
            _moved();
            return;
        }

        StepBy(_slider.Part < PartOf(CurrentTempoLevel) ? 1 : -1);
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
        _bpm.Text = $"{level.Tempo}";
        _percents.Text = $"bpm · {level.Percents}%";
    }

    private void Show()
    {
        Choose(CurrentTempoLevel);
        _slider.SetWithoutEvent(PartOf(CurrentTempoLevel));
    }

    /// With a single level there is nothing to choose.
    private float PartOf(TempoLevel level) =>
        Slowest == WholeTempo ? 1 : (float)(level.Percents - Slowest) / (WholeTempo - Slowest);

    private static TextLabel Words(string style, string colour)
    {
        var words = Parts.Label("", style, colour, vertical: VerticalAlignment.Middle);
        words.Wrap = false;
        return words;
    }
}

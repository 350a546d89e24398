using Tirro.UI;

namespace Tirro.PlayAlong;

/// <summary>Shows the current time of the song and its duration, with a slider to jump. Positions are in measures, also
/// where the learner sees a time.</summary>
internal sealed class TirrookeSongProgress
{
    private const float JumpSeconds = 10;
    private const float LabelWidth = 42;
    private const float Gap = 18;

    private readonly TextLabel _positionLabel = BuildTimeLabel(HorizontalAlignment.Left);
    private readonly TextLabel _durationLabel = BuildTimeLabel(HorizontalAlignment.Right);
    private readonly Slider _slider;
    private readonly Action _onPressed;
    private readonly Action _onDragged;
    private readonly Action _onReleased;
    private IKaraokeContent? _content;
    private float _shownPosition;
    private int _shownSecond = -1;

    /// <summary>Takes the handlers for pressing, dragging and releasing the slider.</summary>
    public TirrookeSongProgress(Action onPressed, Action onDragged, Action onReleased)
    {
        _onPressed = onPressed;
        _onDragged = onDragged;
        _onReleased = onReleased;
        var slider = Sliders.Build(0, _ => OnSliderChanged(),
            Anchored.Inside(LabelWidth + Gap, 0, LabelWidth + Gap, 0), "blue/500");
        _slider = slider.GetOrAdd<Slider>();
        _slider.EditBegan.AddListener(onPressed);
        _slider.EditEnded.AddListener(onReleased);
        Object = new("Position")
        {
            new SceneObject("Now") { Anchored.Left(0, LabelWidth, 20), _positionLabel }, slider,
            new SceneObject("Duration") { Anchored.Right(0, LabelWidth, 20), _durationLabel },
        };
    }

    public SceneObject Object { get; }

    public void SetContent(IKaraokeContent? content)
    {
        _content = content;
        _shownSecond = -1;
        if (content is null)
            return;
        RefreshDurationDisplay();
        SetSongPosition(content.Transport.Position);
    }

    public void SetSongPosition(float position)
    {
        _shownPosition = position;
        RefreshPositionDisplay();
    }

    private float Duration => _content?.Transport.Duration ?? 0;

    /// <summary>The seconds that a measure of the open song takes; 1 while there is no song.</summary>
    private float MeasureSeconds => _content is { Tempo: > 0 } song ? SecondsPerMeasure(song) : 1;

    private float CurrentPosition => _content?.Transport.Position ?? 0;

    public static float SecondsPerMeasure(IKaraokeContent content) => content.BeatsPerMeasure * 60 / content.Tempo;

    /// <summary>Returns the position ten seconds before the current one, or the start of the song.</summary>
    public float GetRewindPosition() => Math.Max(0, CurrentPosition - JumpSeconds / MeasureSeconds);

    /// <summary>Returns the position ten seconds after the current one, or the end of the song.</summary>
    public float GetSkipAheadPosition() => Math.Min(Duration, CurrentPosition + JumpSeconds / MeasureSeconds);

    /// <summary>Formats the time of a position at the song's original tempo, as <see cref="TimeSpan"/> does.</summary>
    public string PositionToTimeString(float position, string format) =>
        TimeSpan.FromSeconds(position * MeasureSeconds).ToString(format, null);

    public string PositionToMinutesSecondsString(float position) => PositionToTimeString(position, @"mm\:ss");

    public string PositionToMinutesString(float position) => PositionToTimeString(position, "mm");

    public string PositionToSecondsString(float position) => PositionToTimeString(position, "ss");

    /// <summary>Returns the position to which the learner has moved the slider, in measures.</summary>
    public float UpdateSongPosition() => _slider.Fraction * Duration;

    private void RefreshPositionDisplay()
    {
        _slider.SetWithoutEvent(Duration > 0 ? _shownPosition / Duration : 0);
        var second = (int)(_shownPosition * MeasureSeconds);
        if (second == _shownSecond)
            return;
        _shownSecond = second;
        _positionLabel.Text = PositionToMinutesSecondsString(_shownPosition);
    }

    private void RefreshDurationDisplay() => _durationLabel.Text = PositionToMinutesSecondsString(Duration);

    /// <summary>Handles a move of the slider. A key moves it without pressing it first.</summary>
    private void OnSliderChanged()
    {
        if (_slider.IsHeld)
        {
            _onDragged();
            return;
        }

        _onPressed();
        _onReleased();
    }

    private static TextLabel BuildTimeLabel(HorizontalAlignment align)
    {
        var label = Parts.Label("", "Number 3", "text-secondary", align, VerticalAlignment.Middle);
        label.Wrap = false;
        return label;
    }
}

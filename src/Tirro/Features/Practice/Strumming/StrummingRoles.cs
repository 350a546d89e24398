using Orvo.Music.Strum;

namespace Tirro.Practice;

/// <summary>Plays a pattern for a learner to strum along with.</summary>
public interface IStrumming
{
    void Init(StrummingPattern pattern);

    void TogglePlayPause();

    void Play();

    void Pause();

    void Stop();

    /// <summary>From 0 to 1, of what the page offers.</summary>
    void SetTempo(float tempo01);

    void OnOrientationChanged(bool isPortrait);
}

/// <summary>Shows a pattern, and which of its strokes is the present one.</summary>
public interface IStrumIndicator
{
    IReadOnlyList<StrokeRepresentationImplementation> Strokes { get; }

    StrokeType CurrentStrumType { get; }

    void Init(IStrummingPattern pattern);

    void UpdatePosition(int pos);
}

/// <summary>A page with a pattern, and a bar on which the learner sets its tempo.</summary>
public interface IStrumPageViewContent
{
    void OnOrientationChanged(bool isPortrait);

    void RefreshLayout();

    void SetStrumPattern(StrummingPattern pattern);

    void OnTempoBarDrag();

    void OnTempoBarPointerDown();

    void OnTempoBarPointerUp();
}

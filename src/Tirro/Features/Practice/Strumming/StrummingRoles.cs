using Orvo.Music.Strum;

namespace Tirro.Practice;

/// Plays a pattern for a learner to strum along with.
public interface IStrumming
{
    void Init(StrummingPattern pattern);

    void TogglePlayPause();

    void Play();

    void Pause();

    void Stop();

    /// From 0 to 1, of what the page offers.
    void SetTempo(float tempo01);

    void OnOrientationChanged(bool isPortrait);
}

/// Shows a pattern, and which of its strokes is the present one.
public interface IStrumIndicator
{
    IReadOnlyList<StrokeRepresentationImplementation> Strokes { get; }

    StrokeType CurrentStrumType { get; }

    void Init(IStrummingPattern pattern);

    void UpdatePosition(int pos);
}

/// A page with a pattern, and a bar on which the learner sets its tempo.
public interface IStrumPageViewContent
{
    void OnOrientationChanged(bool isPortrait);

    void RefreshLayout();

    void SetStrumPattern(StrummingPattern pattern);

    void OnTempoBarDrag();

    void OnTempoBarPointerDown();

    void OnTempoBarPointerUp();
}

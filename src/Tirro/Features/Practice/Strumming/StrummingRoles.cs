using Orvo.Music.Strum;

namespace Tirro.Practice;

/// <summary>Plays a strumming pattern, with which the learner strums along.</summary>
public interface IStrumming
{
    void Init(StrummingPattern pattern);

    void TogglePlayPause();

    void Play();

    void Pause();

    void Stop();

    /// <summary>Sets the tempo, from 0 to 1 of the maximum that the page offers.</summary>
    void SetTempo(float tempo01);

    void OnOrientationChanged(bool isPortrait);
}

/// <summary>Shows a strumming pattern and its current stroke.</summary>
public interface IStrumIndicator
{
    IReadOnlyList<StrokeRepresentationImplementation> Strokes { get; }

    StrokeType CurrentStrumType { get; }

    void Init(IStrummingPattern pattern);

    /// <summary>Lights up the stroke at an index, since it is played now.</summary>
    void UpdatePosition(int pos);
}

/// <summary>A page with a pattern and a slider for its tempo.</summary>
public interface IStrumPageViewContent
{
    void OnOrientationChanged(bool isPortrait);

    void RefreshLayout();

    void SetStrumPattern(StrummingPattern pattern);

    void OnTempoBarDrag();

    void OnTempoBarPointerDown();

    void OnTempoBarPointerUp();
}

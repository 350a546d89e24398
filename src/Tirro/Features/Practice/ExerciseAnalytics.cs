using Orvo.Remoting.Analytics;
using Tirro.Model;

namespace Tirro.Practice;

/// <summary>Reports a chord of an exercise, or the end of the exercise.</summary>
[EventName("chord_practice_event")]
internal sealed class ChordPracticeEvent : ITypedEvent
{
    public string? Chord;
    public ChordPracticeViewContent.ChordEventType Action;
}

/// <summary>Reports what the learner does on a strumming page.</summary>
[EventName("strum")]
internal sealed class StrumPageEvent : ITypedEvent
{
    public string? Action;
    public string? StrumId;
    public string? CurrentSongId;
    public int ChordSampleLengthSeconds;
    public float Tempo;
}

/// <summary>Reports which chords and patterns are practised.</summary>
internal static class ExerciseAnalytics
{
    public static void Subscribe(ChordPracticeViewContent page) => page.OnChordEvent.AddListener(
        static (kind, chord) => Analytics.Track(new ChordPracticeEvent { Chord = chord, Action = kind }));

    public static void Subscribe(StrumPageViewContent page)
    {
        var strumming = page.Strumming;
        // Keeps a copy, since the page's data are gone when a pattern stops on leaving.
        StrummingViewModel model = new();
        page.ValueChanged.AddListener(value => model = value);
        strumming.OnStrumStarted.AddListener(() => Track("started"));
        strumming.OnStrumPaused.AddListener(() => Track("paused"));
        strumming.OnStrumStopped.AddListener(() => Track("stopped"));
        strumming.OnStrumTempoChanged.AddListener(() => Track("tempo_change"));
        page.OnStrumTutorial.AddListener(() => Track("watch_tutorial"));

        void Track(string action) => Analytics.Track(new StrumPageEvent
        {
            Action = action, StrumId = model.StrumId, CurrentSongId = model.CurrentSongId,
            ChordSampleLengthSeconds = strumming.Strumminator.ChordSampleLengthSeconds, Tempo = strumming.Tempo,
        });
    }
}

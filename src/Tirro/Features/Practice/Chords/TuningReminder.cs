using Tirro.Model;
using Tirro.Shell;

namespace Tirro.Practice;

/// <summary>Decides when to ask the learner whether the ukulele is in tune: once a day, before the first chord
/// practice, unless the tuner was used that day.</summary>
internal sealed class TuningReminder
{
    private DateTime _lastAsked;

    /// <summary>Returns whether to ask now, which is true at most once a day.</summary>
    public static bool TryRemindToday()
    {
        var today = Stage.Running.Clock.LocalNow.Date;
        var state = Stage.GetState<TuningReminder>();
        if (state._lastAsked == today)
            return false;
        state._lastAsked = today;
        return !Progression.HasToday(ProgressionSubtype.FirstTuningOfDay)
            && !Progression.HasToday(ProgressionSubtype.ChordPractice);
    }
}

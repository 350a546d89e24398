using Tirro.Learning;
using Tirro.Model;

namespace Tirro.Practice;

/// <summary>Strings sink overnight, so whoever begins a day without the tuner is asked for it once.</summary>
internal sealed class TuningReminder
{
    private DateTime _lastAsked;

    /// <summary>Whether it is time to ask. Then it has been.</summary>
    public static bool IsDue()
    {
        var today = Stage.Running.Clock.LocalNow.Date;
        var own = Stage.GetState<TuningReminder>();
        if (own._lastAsked == today)
            return false;
        own._lastAsked = today;
        return !Progression.HasToday(ProgressionSubtype.FirstTuningOfDay)
            && !Progression.HasToday(ProgressionSubtype.ChordPractice);
    }
}

using Tirro.Learning;
using Tirro.Model;

namespace Tirro.Practice;

/// <summary>Strings sink overnight, so whoever begins a day without the tuner is asked for it once.</summary>
internal sealed class DayOfTuning
{
    private DateTime _asked;

    /// <summary>Whether it is time to ask. Then it has been.</summary>
    public static bool Ask()
    {
        var today = Stage.Running.Clock.LocalNow.Date;
        var own = Stage.GetState<DayOfTuning>();
        if (own._asked == today)
            return false;
        own._asked = today;
        return !Progression.HasToday(ProgressionSubtype.FirstTuningOfDay)
            && !Progression.HasToday(ProgressionSubtype.ChordPractice);
    }
}

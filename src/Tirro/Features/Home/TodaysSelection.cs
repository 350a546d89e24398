using System.Globalization;
using Modules.Content.Music;
using Modules.Init;
using Orvo.Core.Persistence;
using Tirro.DailyPractice;
using Tirro.Learn;
using Tirro.Model;

namespace Tirro.Home;

/// <summary>Keeps the songs of the day. Selected again, they would be others as soon as the learner has played one of
/// them.</summary>
internal static class TodaysSelection
{
    /// <summary>The maximum number of songs that are selected, which is more than any page has space for. A song that is
    /// hidden during the day is replaced by the next.</summary>
    public const int Count = 20;

    /// <summary>The occasion for which the songs were selected, and in the next line their ids.</summary>
    private static ApplicationPersistentValue<string> Stored => new("Tirro.Home.TodaysSongs", "");

    /// <summary>Returns the songs of the day, and selects them if that hasn't happened yet.</summary>
    /// <param name="music">The catalogue.</param>
    /// <param name="genres">The genres that the learner likes.</param>
    /// <param name="select">Selects the songs for a day, and takes those that were shown last.</param>
    public static IReadOnlyList<string> GetOrSelect(
        IMusicContentService music, string? genres,
        Func<DateTime, IReadOnlyCollection<string>, IReadOnlyList<string>> select)
    {
        var day = Stage.Running.Clock.LocalNow.Date;
        var model = CoreModelLocator.CoreModel.Value;
        var occasion = DescribeOccasion(day, model, genres);
        var (storedOccasion, stored) =
            Stored.Value.Split('\n') is [var first, var ids] ? (first, ids.Split(' ')) : ("", []);
        if (storedOccasion == occasion)
        {
            string[] remaining = [.. stored.Where(music.IsOffered).Except(model.MySongs.HiddenSongs)];
            if (remaining.Length >= SelectionContext.SongCount)
                return remaining;
        }

        var selected = select(day, [.. stored.Take(SelectionContext.SongCount)]);
        // Until then nothing is known of the learner.
        if (model.ProfileLoaded)
            Stored.Value = $"{occasion}\n{string.Join(' ', selected)}";
        return selected;
    }

    /// <summary>Describes the day, the learner, and what they have chosen themselves. They get other songs at once if
    /// they choose other genres or another instrument, or turn out to know modules that they have skipped.</summary>
    private static string DescribeOccasion(DateTime day, TirroModel model, string? genres)
    {
        var user = ServiceManager.GetInstance<IAuthenticatedUser>()?.Value?.CommonUserId;
        var path = ActivityDataManager.GetPathName(model.InstrumentDefinitionData.UkuleleTuning);
        var skipped = PracticeSessionsManager.CountKnownSkips(model.ContentVisits, path);
        return string.Create(CultureInfo.InvariantCulture, $"{day:yyyy-MM-dd} {user} {path} {skipped} {genres}");
    }
}

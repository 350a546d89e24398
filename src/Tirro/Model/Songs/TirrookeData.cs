using Modules.Audio;
using Orvo.Persistence;
using static Orvo.Persistence.PersistencePolicy;

namespace Tirro.Model;

/// <summary>The song that is open on the play-along page, the learner's settings there, and the tutorials that they
/// have seen.</summary>
public sealed record TirrookeData(
    string? currentSongId, SongInformation songInformation, IEnumerable<string> chordList, Routing route)
{
    public TirrookeData() : this(null, default, [], Routing.Speaker) { }

    /// <summary>The version of the recordings that the learner prefers.</summary>
    [Persist(Device, "tirro.model.karaoke.streamversionpreference")]
    public SongStreamVersion StreamVersioPreference { get; init; }

    public bool BaritoneToastShown { get; init; }

    [Persist(UserProfile, "tirro.model.karaoke.tutorialshown")]
    public bool TutorialShown { get; init; }

    [Persist(UserProfile, "tirro.model.karaoke.strummingtutorialshown")]
    public bool StrummingTutorialShown { get; init; }

    [Persist(UserProfile, "tirro.model.karaoke.chordtutorialshown")]
    public bool ChordPracticeTutorialShown { get; init; }

    [Persist(UserProfile, "tirro.model.karaoke.chordminutetutorialshown")]
    public bool ChordMinuteTutorialShown { get; init; }

    [Persist(UserProfile, "tirro.model.karaoke.chordquiztutorialshown")]
    public bool ChordQuizTutorialShown { get; init; }

    [Persist(UserProfile, "tirro.model.karaoke.tunetutorialshown")]
    public bool TuneTutorialShown { get; init; }

    [Persist(UserProfile, "tirro.model.karaoke.profiletutorialshown")]
    public bool ProfileTutorialShown { get; init; }

    /// <summary>Reserved for whether the learner has seen the hint about hidden songs. Always false.</summary>
    [Persist(Device, "tirro.model.karaoke.hiddensongs_tooltip_shown")]
    public bool HiddenSongsTooltipShown { get; init; }
}

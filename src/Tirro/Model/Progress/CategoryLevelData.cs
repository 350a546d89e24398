using Orvo.Persistence;
using Category = Tirro.Model.ProgressionCategory;

namespace Tirro.Model;

/// <summary>The learner's levels and experience points (XP) in each category. <c>…Level</c> is the level up to which
/// they have claimed the stars, and <c>Unclaimed…Level</c> the level that they have reached.</summary>
[GenerateCursors]
public sealed record CategoryLevelData(
    int ChordsLevel, int UnclaimedChordsLevel, int ChordsXp,
    int RoutineLevel, int UnclaimedRoutineLevel, int RoutineXp,
    int SongsLevel, int UnclaimedSongsLevel, int SongsXp,
    int SkillsLevel, int UnclaimedSkillsLevel, int SkillsXp) : IStoredByMember
{
    public static readonly IReadOnlyList<ProgressionCategory> Categories =
        [Category.Chords, Category.Routine, Category.Skill, Category.Songs];

    public CategoryLevelData() : this(1, 1, 0, 1, 1, 0, 1, 1, 0, 1, 1, 0) { }

    public CategoryLevel this[ProgressionCategory category] => category switch
    {
        Category.Chords => new(ChordsLevel, UnclaimedChordsLevel, ChordsXp),
        Category.Routine => new(RoutineLevel, UnclaimedRoutineLevel, RoutineXp),
        Category.Skill => new(SkillsLevel, UnclaimedSkillsLevel, SkillsXp),
        Category.Songs => new(SongsLevel, UnclaimedSongsLevel, SongsXp),
        _ => throw new ArgumentOutOfRangeException(nameof(category), category, "It has no experience of its own."),
    };

    public CategoryLevelData With(ProgressionCategory category, CategoryLevel level) => category switch
    {
        Category.Chords => this with
        {
            ChordsLevel = level.Claimed,
            UnclaimedChordsLevel = level.Reached,
            ChordsXp = level.Xp,
        },
        Category.Routine => this with
        {
            RoutineLevel = level.Claimed,
            UnclaimedRoutineLevel = level.Reached,
            RoutineXp = level.Xp,
        },
        Category.Skill => this with
        {
            SkillsLevel = level.Claimed,
            UnclaimedSkillsLevel = level.Reached,
            SkillsXp = level.Xp,
        },
        Category.Songs => this with
        {
            SongsLevel = level.Claimed,
            UnclaimedSongsLevel = level.Reached,
            SongsXp = level.Xp,
        },
        _ => throw new ArgumentOutOfRangeException(nameof(category), category, "It has no experience of its own."),
    };
}

/// <summary>The level of one category in <see cref="CategoryLevelData"/>.</summary>
public readonly record struct CategoryLevel(int Claimed, int Reached, int Xp)
{
    public int Unclaimed => Reached - Claimed;

    // Not a property, since ToString writes all properties of a record, and would never end.
    public CategoryLevel ToClaimed() => this with { Claimed = Reached };
}

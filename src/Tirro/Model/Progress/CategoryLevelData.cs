namespace Tirro.Model;

/// For each category: the level that the learner has claimed, the one that the experience has reached, the experience.
[GenerateCursors]
public sealed record CategoryLevelData(
    int ChordsLevel, int UnclaimedChordsLevel, int ChordsXp,
    int RoutineLevel, int UnclaimedRoutineLevel, int RoutineXp,
    int SongsLevel, int UnclaimedSongsLevel, int SongsXp,
    int SkillsLevel, int UnclaimedSkillsLevel, int SkillsXp)
{
    public CategoryLevelData() : this(1, 1, 0, 1, 1, 0, 1, 1, 0, 1, 1, 0) { }
}

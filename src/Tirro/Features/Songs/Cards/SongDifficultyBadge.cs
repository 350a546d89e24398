using Tirro.UI;

namespace Tirro.Songs;

/// <summary>How difficult a song is.</summary>
public enum SongDifficulty
{
    Easy,
    Medium,
    Hard,
}

/// <summary>The tag on a song's picture that shows how difficult it is.</summary>
internal static class SongDifficultyBadge
{
    public static SceneObject Build(SongDifficulty songDifficulty) => new("Difficulty")
    {
        Anchored.Left(10, 60, 60), new VerticalGroup { Alignment = new(0.5f, 0) },
        Tags.Difficulty(songDifficulty switch
        {
            SongDifficulty.Easy => "Easy",
            SongDifficulty.Medium => "Medium",
            SongDifficulty.Hard => "Hard",
            _ => throw new ArgumentOutOfRangeException(nameof(songDifficulty), "Difficulty not found"),
        }),
    };
}

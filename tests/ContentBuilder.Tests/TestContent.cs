using ContentBuilder.Documents;

namespace ContentBuilder.Tests;

/// <summary>The source documents of the content, shared by all tests.</summary>
internal static class TestContent
{
    public static readonly string Folder = Path.Combine(AppContext.BaseDirectory, "content");

    public static readonly SongBook Songs = new(Folder);

    public static readonly LearningPath Lessons = LearningPath.Read(Folder, Songs.Scores);

    public static TheoryData<int> SongIds => [.. Songs.Scores.Select(static score => score.Id)];
}

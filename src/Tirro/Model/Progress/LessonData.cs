namespace Tirro.Model;

/// <summary>A lesson with a video, passed from one page to the next.</summary>
public sealed record LessonInfo(string LessonUrl, string VideoUrl, string Text)
{
    public LessonInfo() : this("", "", "") { }
}

/// <summary>The number of a lesson and how far the learner has come with it, from which a page counts its completed
/// lessons.</summary>
public sealed class LessonData
{
    public int number;
    public ContentState completion;
}

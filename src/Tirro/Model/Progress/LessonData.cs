namespace Tirro.Model;

/// <summary>A lesson with a video, passed from one page to the next.</summary>
public sealed record LessonInfo(string LessonUrl, string VideoUrl, string Text)
{
    public LessonInfo() : this("", "", "") { }
}

/// <summary>The state of a lesson, used to count the lessons of a page.</summary>
public sealed class LessonData
{
    public int number;
    public ContentState completion;
}

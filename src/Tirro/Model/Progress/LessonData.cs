namespace Tirro.Model;

/// <summary>A lesson with a video, passed from one page to the next.</summary>
public sealed record LessonInfo(string LessonUrl, string VideoUrl, string Text)
{
    public LessonInfo() : this("", "", "") { }
}

/// <summary>How far the learner has come with one lesson. Pages use it to count the completed lessons.</summary>
public sealed class LessonData
{
    public int number;
    public ContentState completion;
}

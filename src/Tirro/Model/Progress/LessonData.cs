namespace Tirro.Model;

/// <summary>A lesson with a video, as one page hands it to the next.</summary>
public sealed record LessonInfo(string LessonUrl, string VideoUrl, string Text)
{
    public LessonInfo() : this("", "", "") { }
}

/// <summary>One lesson while a page's lessons are counted.</summary>
public sealed class LessonData
{
    public int number;
    public ContentState completion;
}

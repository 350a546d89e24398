namespace Tirro.Model;

/// A lesson with a video, as one page hands it to the next.
public sealed record LessonInfo(string LessonUrl, string VideoUrl, string Text)
{
    public LessonInfo() : this("", "", "") { }
}

/// One lesson while a page's lessons are counted.
public sealed class LessonData
{
    public int number;
    public ContentState completion;
}

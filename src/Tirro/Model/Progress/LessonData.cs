namespace Tirro.Model;

/// One lesson while a page's lessons are counted.
public sealed class LessonData
{
    public int number;
    public ContentState completion;
}

namespace Tirro.Model;

/// <summary>How far the learner has come with a page. Later values mean more progress.</summary>
public enum ContentState
{
    None,
    Available,
    Visited,
    Completed,
}

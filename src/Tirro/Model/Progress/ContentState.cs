namespace Tirro.Model;

/// Later ones mean more progress.
public enum ContentState
{
    None,
    Available,
    Visited,
    Completed,
}

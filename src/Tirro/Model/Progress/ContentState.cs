namespace Tirro.Model;

/// <summary>Later ones mean more progress.</summary>
public enum ContentState
{
    None,
    Available,
    Visited,
    Completed,
}

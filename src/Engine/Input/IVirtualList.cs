namespace Engine;

/// <summary>A list that creates only the parts that are visible.</summary>
public interface IVirtualList
{
    /// <summary>Creates the first and the last part that has a control, so that the Tab key can reach them from the
    /// other end of the page.</summary>
    void ShowEnds();
}

namespace Orvo.UI;

/// Supplies data to the other scripts of its object.
public interface IDataSource
{
    Type TypeOfData { get; }

    object? DataObject { get; }
}

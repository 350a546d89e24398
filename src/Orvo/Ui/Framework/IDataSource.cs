namespace Orvo.UI;

/// <summary>Supplies data to the other scripts of its object.</summary>
public interface IDataSource
{
    Type TypeOfData { get; }

    object? DataObject { get; }
}

namespace Orvo.UI;

/// <summary>Provides data to the other components of its object.</summary>
public interface IDataSource
{
    Type TypeOfData { get; }

    object? DataObject { get; }
}

namespace Ostra.Cloud.Firebase;

/// Something that the cloud's scheduler reads as a map.
public interface ISchedulerProperties
{
    IReadOnlyDictionary<string, object?> Properties { get; }
}

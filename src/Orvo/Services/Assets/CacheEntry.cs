namespace Orvo.Remoting.Storage;

/// A file on the device, and the entity tag that its server gave it.
internal sealed record CacheEntry(long Size, string? ETag);

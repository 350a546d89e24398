namespace Orvo.Core.Extensions.Promise;

/// <summary>The value of promises that need a type, but have no result.</summary>
public readonly record struct Void;

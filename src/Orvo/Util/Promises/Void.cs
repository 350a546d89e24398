namespace Orvo.Core.Extensions.Promise;

/// <summary>The value of promises that must have one but carry nothing.</summary>
public readonly record struct Void;

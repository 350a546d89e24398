namespace Orvo.Core;

public abstract class BasicModelBehaviour : BasicBehaviour;

/// <summary>The base of the framework's plain objects.</summary>
public class BasicObject;

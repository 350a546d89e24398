namespace Orvo.Core;

public abstract class BasicModelBehaviour : BasicBehaviour;

/// <summary>The common base of the framework's plain objects.</summary>
public class BasicObject;

namespace Orvo.Core;

/// <summary>Not used today.</summary>
public abstract class BasicModelBehaviour : BasicBehaviour;

/// <summary>The base of some plain objects. It has no members.</summary>
public class BasicObject;

using System.Collections.Concurrent;
using System.Diagnostics.Tracing;
using System.Reflection;
using System.Reflection.Emit;
using System.Runtime.CompilerServices;

namespace Tirro;

/// <summary>Records the generic methods that the runtime compiles. Their type arguments are only known at run time, so
/// the ahead-of-time compiler needs a list.</summary>
internal sealed class CompiledMethodRecorder : EventListener
{
    /// <summary>Selects the runtime's events about compiled methods.</summary>
    private const EventKeywords JitKeyword = (EventKeywords)0x10;

    /// <summary>The flag of methods that were created at run time, which no compiler could know.</summary>
    private const uint IsDynamic = 1;
    private const uint IsGeneric = 2;

    private readonly ConcurrentDictionary<nint, bool> _handles = [];

    /// <summary>Saves the list as a profile for that compiler, which is an assembly. Its "AssemblyDictionary" says for
    /// which assembly a method lists others.</summary>
    public void Save(string file)
    {
        PersistedAssemblyBuilder profile = new(new("Profile"), typeof(object).Assembly);
        var module = profile.DefineDynamicModule("Profile");
        var (methods, methodList) = Define("Methods");
        foreach (var handle in _handles.Keys)
        {
            methodList.Emit(OpCodes.Ldtoken, TokenOf(PlaceholderTypes.ReplacePlaceholders(MethodOf(handle))));
            methodList.Emit(OpCodes.Pop);
        }

        methodList.Emit(OpCodes.Ret);
        var (_, dictionary) = Define("AssemblyDictionary");
        dictionary.Emit(OpCodes.Ldstr, typeof(CompiledMethodRecorder).Assembly.GetName().Name!);
        dictionary.Emit(OpCodes.Ldtoken, methods);
        dictionary.Emit(OpCodes.Pop);
        dictionary.Emit(OpCodes.Ret);
        module.CreateGlobalFunctions();
        ProfileFile.Write(profile, file);

        (MethodInfo Method, ILGenerator Body) Define(string name)
        {
            var method = module.DefineGlobalMethod(
                name, MethodAttributes.Public | MethodAttributes.Static, typeof(void), []);
            return (method, method.GetILGenerator());
        }

        int TokenOf(MethodBase method) => method is ConstructorInfo constructor
            ? module.GetMethodMetadataToken(constructor)
            : module.GetMethodMetadataToken((MethodInfo)method);
    }

    protected override void OnEventSourceCreated(EventSource source)
    {
        if (source.Name == "Microsoft-Windows-DotNETRuntime")
            EnableEvents(source, EventLevel.Verbose, JitKeyword);
    }

    protected override void OnEventWritten(EventWrittenEventArgs eventData)
    {
        if (eventData is { EventName: { } name, Payload: [ulong handle, _, _, _, _, uint flags, ..] }
            && name.StartsWith("MethodLoadVerbose", StringComparison.Ordinal)
            && (flags & (IsDynamic | IsGeneric)) == IsGeneric)
        {
            _handles[(nint)handle] = true;
        }
    }

    /// <summary>Returns the method of a handle. The public API would also need the type, which the event doesn't
    /// have.</summary>
    private static MethodBase MethodOf(nint value)
    {
        var handle = RuntimeMethodHandle.FromIntPtr(value);
        return GetMethodBase(null, GetMethodInfo(ref handle));
    }

    [UnsafeAccessor(UnsafeAccessorKind.Method)]
    [return: UnsafeAccessorType("System.IRuntimeMethodInfo, System.Private.CoreLib")]
    private static extern object GetMethodInfo(ref RuntimeMethodHandle handle);

    [UnsafeAccessor(UnsafeAccessorKind.StaticMethod)]
    private static extern MethodBase GetMethodBase(
        [UnsafeAccessorType("System.RuntimeType, System.Private.CoreLib")] object? type,
        [UnsafeAccessorType("System.IRuntimeMethodInfo, System.Private.CoreLib")] object method);
}

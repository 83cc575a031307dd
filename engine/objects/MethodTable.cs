using System.Collections.Concurrent;
using System.Reflection;
using System.Reflection.Metadata;
using System.Reflection.Metadata.Ecma335;

namespace Engine;

/// <summary>
/// Finds methods through an assembly's metadata. The runtime never frees a <see cref="MethodInfo"/>, and those of all the game's types
/// would take 30 MB.
/// </summary>
static unsafe class MethodTable
{
    static readonly ConcurrentDictionary<Module, MetadataReader> _readers = new();

    /// <summary>Returns the methods, constructors and accessors that a type declares itself, including generic ones.</summary>
    public static IEnumerable<MethodDefinitionHandle> DeclaredBy(Type type, out MetadataReader reader)
    {
        reader = ReaderOf(type.Module);
        return reader.GetTypeDefinition((TypeDefinitionHandle)MetadataTokens.EntityHandle(type.MetadataToken)).GetMethods();
    }

    /// <summary>Returns the methods that have the given attribute of the engine.</summary>
    public static IEnumerable<MethodInfo> MarkedWith<T>(Assembly assembly) where T : Attribute
    {
        var reader = ReaderOf(assembly.ManifestModule);
        foreach (var handle in reader.CustomAttributes)
        {
            var attribute = reader.GetCustomAttribute(handle);
            if (attribute.Parent.Kind != HandleKind.MethodDefinition
                || !reader.StringComparer.Equals(NameOfType(attribute.Constructor), typeof(T).Name)) continue;
            yield return (MethodInfo)assembly.ManifestModule.ResolveMethod(MetadataTokens.GetToken(attribute.Parent))!;
        }

        StringHandle NameOfType(EntityHandle constructor) => constructor.Kind == HandleKind.MethodDefinition
            ? reader.GetTypeDefinition(reader.GetMethodDefinition((MethodDefinitionHandle)constructor).GetDeclaringType()).Name
            : reader.GetMemberReference((MemberReferenceHandle)constructor).Parent is { Kind: HandleKind.TypeReference } type
                ? reader.GetTypeReference((TypeReferenceHandle)type).Name
                : default;
    }

    static MetadataReader ReaderOf(Module module) => _readers.GetOrAdd(module, static module =>
        module.Assembly.TryGetRawMetadata(out var tables, out var length)
            ? new(tables, length)
            : throw new NotSupportedException($"{module} was made at run time, and its methods can't be looked up."));
}

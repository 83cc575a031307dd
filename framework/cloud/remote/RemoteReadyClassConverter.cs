using System.Text.Json.Nodes;

namespace Norvane;

/// <summary>Creates objects of one class from remote values. A list can contain several classes, and names them.</summary>
public interface IRemoteReadyClassConverter<out T>
{
    bool CanConvert(string typeName);
    T Convert(JsonNode? node);
}

public abstract class RemoteReadyClassConverterBase<T> : IRemoteReadyClassConverter<T> where T : IJSONNodeSerializable
{
    /// <summary>Accepts the class name with or without namespace and assembly.</summary>
    public virtual bool CanConvert(string typeName) => GetFinalType(typeName) == GetFinalType(typeof(T));

    public virtual T Convert(JsonNode? node)
    {
        var value = CreateInstance();
        value.ReadJson(node);
        return value;
    }

    protected abstract T CreateInstance();

    protected static string GetFinalType(Type type) => GetFinalType(type.ToString());
    protected static string GetFinalType(string typeName) => typeName.Split(',')[0].Split('.')[^1];
}

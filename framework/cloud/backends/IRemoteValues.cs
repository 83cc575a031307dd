using System.Text.Json.Nodes;

namespace Norvane;

/// <summary>Reads the values with which the operator of the backend can tune the game.</summary>
public interface IRemoteValues
{
    Task<JsonObject> Fetch();
}

using System.Text.Json.Nodes;

namespace Norvane;

/// <summary>Gives out the values by which whoever runs the backend tunes the game.</summary>
public interface IRemoteValues
{
    Task<JsonObject> Fetch();
}

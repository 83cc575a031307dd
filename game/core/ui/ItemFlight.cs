/*
 * Takes an icon actor from the pool, gives it the item and both ends of the flight, and begins it;
 * the caller hears of the landing through the movement data's callback.
 */
namespace Blastrix;

/// <summary>Flies icons of items across the screen.</summary>
public static class ItemFlight
{
    /// <summary>Both positions are in the world space of the canvas.</summary>
    public static void Launch(SceneObject blueprint, ItemKeyProvider item, Vector3 from, Vector3 to, Action onLanded)
    {
        var icon = DefaultPoolProvider.Retrieve(blueprint)!.GetComponent<Actor>()!;
        icon.InitializeIfNot();
        icon.GetDataSet<IVar<ItemKeyProvider>>().Value = item;

        var movement = icon.GetDataSet<UICurvedMovingDataset>();
        movement.OnMoved = () =>
        {
            // Cleared first, so that a reused icon does not report this landing again.
            movement.OnMoved = null;
            onLanded();
        };
        // Read before the icon changes parent, or it would name the flight parent.
        movement.OldParent = icon.transform.Parent;
        var flights = GlobalDataSets.GetDataSet<DS_ItemFlyTransforms>();
        icon.transform.SetParent(flights.PickupParent ?? flights.DefaultTransform);
        icon.transform.LocalScale = Vector3.One;
        icon.transform.Position = movement.StartPosition = from;
        movement.EndPosition = to;
        icon.sceneObject.SetActive(true);
        icon.BeginIfNot();
    }
}

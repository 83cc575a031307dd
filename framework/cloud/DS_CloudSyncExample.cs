namespace Norvane;

/// <summary>
/// A minimal synced data set, as an example. Its two values are the fields "MyFloatValue" and "MyStringValue" of a table.
/// </summary>
[Toolkit]
public class DS_CloudSyncExample : DS_CloudDatabaseSynced
{
    [Authored, CloudSyncedVariable] public FloatSyncVar MyFloatValue = new();
    [Authored, CloudSyncedVariable] public StringSyncVar MyStringValue = new();

    public override string TableName => "ExampleTable";
}

/*
 * Keeps the synced int, float and string variables in step with one cloud table. The upload state
 * subscribes to each variable, notes the names of changed ones in a persistent list, and reads
 * their values when an upload is filled. A name is dropped after a successful upload if the value
 * sent equals the current one. The download state applies values that are waiting after a restart,
 * then asks for the table when needed. InitializeDictionary has to run before either state reads
 * the variable dictionaries.
 */
using System.Globalization;

namespace Norvane;

/// <summary>Records which synced variables have changed, and adds them to the next upload.</summary>
public class State_FillUploadRequiredWithVariables : State_CloudOperatingBase
{
    [Authored] EventField<DatabaseDataUploadedResponse> _dataUploadedToAWS = new();
    [Authored] EventField<CloudDatabaseUploadRequestedData> _fillUploadRequiredDataWithVariables = new();
    [Authored] EventField<CloudDatabaseUploadRequestedData> _fillForcedUploadDatasets = new();

    List<string> Changed => GamePersistentSync.UploadRequiredVariableList;

    protected override void OnEnter()
    {
        base.OnEnter();
        GameSync.InitializeDictionary();
        RegisterToEventField(_dataUploadedToAWS, OnDataUploaded);
        RegisterToEventField(_fillUploadRequiredDataWithVariables, FillUploadRequiredDataWithVariables);
        RegisterToEventField(_fillForcedUploadDatasets, FillWithAllSyncVariables);
        // The dictionaries differ in value type, so each needs its own call; a variable that is
        // not watched would only be sent by a forced upload.
        Watch(GameSync.IntVariablePair);
        Watch(GameSync.FloatVariablePair);
        Watch(GameSync.StringVariablePair);
        FinishIfNot();
    }

    void Watch<T>(Dictionary<string, IVar<T>> variables)
    {
        foreach (var (name, variable) in variables)
        {
            // OnChanged is a local function of the loop body, so each variable has a handler that
            // knows its own name, and the exit action removes exactly that one.
            variable.onValueChanged += OnChanged;
            UntilExit(() => variable.onValueChanged -= OnChanged);

            void OnChanged(IDataSetContext? context, T old, T now) => DeclareChanged(Changed, name, GameSync.VariablesDataSetUpdateTimeKey);
        }
    }

    void FillUploadRequiredDataWithVariables(EventArgs args, CloudDatabaseUploadRequestedData uploaded)
    {
        // Without changes, neither the table nor the data set's date is added to the upload.
        if (Changed.Count == 0) return;
        var table = uploaded.GetOrCreateTable(GameSync.VariablesTableName);
        foreach (var name in Changed)
            if (TryRead(name, out var value)) table.UpdatedFields[name] = value;
            else Log.Error($"#CLOUD Variable {name} not found in any variable pair.");
        if (!uploaded.UpdatedDataSets.Contains(GameSync.VariablesDataSetUpdateTimeKey))
            uploaded.UpdatedDataSets.Add(GameSync.VariablesDataSetUpdateTimeKey);
    }

    void FillWithAllSyncVariables(EventArgs args, CloudDatabaseUploadRequestedData uploaded)
    {
        // Lists the variables of the three types, without duplicates. They stay listed until a
        // response confirms them, so a failed forced upload is made up for by the next one.
        foreach (var name in GameSync.IntVariablePair.Keys.Concat(GameSync.FloatVariablePair.Keys).Concat(GameSync.StringVariablePair.Keys))
            if (!Changed.Contains(name)) Changed.Add(name);
        FillUploadRequiredDataWithVariables(args, uploaded);
    }

    /// <summary>
    /// Equals compares boxed values, so the type must match as well as the number: an int 3 does
    /// not equal a long 3. If 3 was sent and the variable is now 4, the name stays listed.
    /// </summary>
    void OnDataUploaded(EventArgs args, DatabaseDataUploadedResponse response)
    {
        if (!response.IsSucceeded || response.DocumentId != GameSync.VariablesTableName) return;
        // A value that has changed since it was sent is added to the next upload.
        Changed.RemoveAll(name => response.Data!.TryGetValue(name, out var sent) && TryRead(name, out var value) && Equals(value, sent));
        // Stores the shortened list, or the confirmed names would be due again after a restart.
        GamePersistentSync.SaveData(null);
    }

    /// <summary>
    /// Returns false only for a name that none of the dictionaries has. A string variable that
    /// holds null still counts as found.
    /// </summary>
    bool TryRead(string name, out object? value)
    {
        value = null;
        // The first match wins, in the order int, float, string. Floats are rounded to two
        // decimals for sending and for comparing alike: 0.126 is sent as 0.13, and a later change
        // to 0.131 also reads as 0.13, so it counts as already uploaded.
        if (GameSync.IntVariablePair.TryGetValue(name, out var number)) value = number.Value;
        else if (GameSync.FloatVariablePair.TryGetValue(name, out var share)) value = (float)Math.Round((double)share.Value, 2);
        else if (GameSync.StringVariablePair.TryGetValue(name, out var text)) value = text.Value;
        else return false;
        return true;
    }
}

/// <summary>Downloads the variables if those in the cloud are newer, and applies them after the restart.</summary>
public class State_VariablesDownloadHandler : State_CloudOperatingBase
{
    [Authored] EventField<CloudDatabaseDownloadRequestedData> _fillDownloadRequiredDatasets = new();
    [Authored] EventField<CloudDatabaseDownloadRequestedData> _fillFullDownloadedDatasets = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        GameSync.InitializeDictionary();
        // Applied before the handlers are registered, so that a download request is judged by the
        // updated local date.
        if (GameSync.TakeDownloaded(GameSync.VariablesTableName) is { } values) TakeOver(values);
        RegisterToEventField(_fillDownloadRequiredDatasets, FillDownloadRequiredDatasets);
        RegisterToEventField(_fillFullDownloadedDatasets, FillWithAllSyncData);
        FinishIfNot();
    }

    void FillDownloadRequiredDatasets(EventArgs args, CloudDatabaseDownloadRequestedData request)
    {
        // False if the cloud has no date for the variables; a missing local date is compared as
        // the default DateTime.
        if (IsNewerInCloud(GameSync.VariablesDataSetUpdateTimeKey)) FillWithAllSyncData(args, request);
    }

    void FillWithAllSyncData(EventArgs args, CloudDatabaseDownloadRequestedData request)
    {
        if (GameSync.IntVariablePair.Count > 0) request.AddTableToDownload(GameSync.VariablesTableName);
    }

    void TakeOver(Dictionary<string, object?> values)
    {
        foreach (var (name, value) in values)
        {
            // Converted with the invariant culture, so that 0.5 is written and read with a point
            // whatever the player's language. Null becomes an empty text.
            var text = Convert.ToString(value, CultureInfo.InvariantCulture) ?? "";
            // Text that is not a whole number within the range of int leaves the variable as it
            // is.
            if (GameSync.IntVariablePair.TryGetValue(name, out var number)
                && int.TryParse(text, CultureInfo.InvariantCulture, out var whole)) Set(name, number, whole);
            // Not an else branch: a name that occurs in several dictionaries is set in each whose
            // type can read the text.
            if (GameSync.FloatVariablePair.TryGetValue(name, out var share)
                && float.TryParse(text, CultureInfo.InvariantCulture, out var part)) Set(name, share, part);
            // Needs no parsing, so a null from the cloud sets an empty string.
            if (GameSync.StringVariablePair.TryGetValue(name, out var words)) Set(name, words, text);
        }
        // Comes after the loop: if applying a value throws, the local date stays behind and the
        // table still counts as newer in the cloud.
        DeclareTakenOver(GameSync.VariablesDataSetUpdateTimeKey);

        void Set<T>(string name, IVar<T> variable, T value)
        {
            variable.Value = value;
            variable.SaveData(null);
            // Must follow the assignment, which can raise onValueChanged and list the name again;
            // the value would then be sent back to the cloud it came from.
            GamePersistentSync.UploadRequiredVariableList.Remove(name);
        }
    }
}

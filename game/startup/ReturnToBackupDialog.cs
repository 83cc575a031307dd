namespace Blastrix;

/// <summary>Tells the player what a return to a backup costs. The player can quit instead, and look for the lost files.</summary>
public class ReturnToBackupDialog : SaveReturnQuestion
{
    const int AboveEverything = 10_000;
    const string MainFile = DataSet.DefaultCategoryString + SaveStore.Extension;

    [Authored] SceneObject _dialog;
    [Authored] ItemKeyProvider _coinKey;

    public IEnumerator Ask(SaveReturn back)
    {
        var canvas = new SceneObject(nameof(ReturnToBackupDialog)).AddComponent<Canvas>();
        canvas.Order = AboveEverything;
        Scenes.Keep(canvas.sceneObject);
        var dialog = Objects.Clone(_dialog, canvas.transform).transform;
        dialog.Find("Dialog/Sheet/Text")!.GetComponent<Label>()!.Text = Describe(back);
        var isAgreed = false;
        dialog.Find("Dialog/Okay")!.GetComponent<Button>()!.Clicked += () => isAgreed = true;
        dialog.Find("Quit")!.GetComponent<Button>()!.Clicked += App.Quit;

        yield return Wait.Until(() => isAgreed);
        Objects.Destroy(canvas.sceneObject);
    }

    string Describe(SaveReturn back)
    {
        var (lost, file) =
            back.Lost.Count == 1 ? ($"{back.Lost[0]} is", "the file") : ($"{back.Lost.Count} files of your save are", "the files");
        var date = PastTime.Describe(back.Date);
        var cost = back.IsWholeSave ? $"Your game goes back to its backup:\n{date}, {DescribeCoins()}."
            : $"A backup replaces {file}: {date}.\nYour coins, items and worlds stay as they are.";
        return $"""
            {lost} missing or damaged.
            {cost}
            Quit to look for {file}: nothing changes.
            """;
    }

    string DescribeCoins()
    {
        var (now, then) = (CoinsIn(MainFile), CoinsIn(SaveStore.BackupOf(MainFile)));
        return now is null ? $"with {then} coins" : $"with {then} coins instead of {now}";
    }

    string? CoinsIn(string file)
    {
        var key = DataSet.GetSaveKey(DataSetInstallType.Single, typeof(InventoryData), persistenceID: null, installKey: null);
        return SaveStore.Local.Load<InventoryData?>(key, file, null)?.GetItemCount(_coinKey).FormatNumber(isShort: false, decimalPlaces: 0);
    }
}

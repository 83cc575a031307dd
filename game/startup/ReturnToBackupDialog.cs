namespace Blastrix;

/// <summary>Tells the player what lost save files cost. The player can quit instead, and look for them.</summary>
public class ReturnToBackupDialog : SaveReturnQuestion
{
    const int AboveEverything = 10_000;
    const string MainFile = DataSet.DefaultCategoryString + SaveStore.Extension;

    [Authored] SceneObject _dialog;
    [Authored] ItemKeyProvider _coinKey;
    /// <summary>What the player has in each save category, such as "the Old Quarry".</summary>
    [Authored] Dictionary<string, string> _contents;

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
        return $"""
            {lost} missing or damaged.
            {string.Join('\n', DescribeCost(back, file))}
            Quit to look for {file}: nothing changes.
            """;
    }

    IEnumerable<string> DescribeCost(SaveReturn back, string file)
    {
        var date = PastTime.Describe(back.Date);
        if (back.IsWholeSave) yield return $"Your game goes back to its backup: {date},\n{DescribeCoins()}.";
        else if (back.Files.Count > 0) yield return $"A backup replaces {file}: {date}.";
        if (back.WithoutBackup.Count > 0)
            yield return $"Without a backup, you start over with {string.Join(", ", back.WithoutBackup.Select(NameOf).Distinct())}.";
        if (!back.IsWholeSave && !back.WithoutBackup.Contains(MainFile)) yield return "Everything else stays as it is.";
    }

    string NameOf(string file) => _contents.GetValueOrDefault(Path.GetFileNameWithoutExtension(file), file);

    string DescribeCoins()
    {
        var (now, then) = (CoinsIn(MainFile), CoinsIn(SaveStore.BackupOf(MainFile)));
        return now is null || now == then ? $"with {then} coins" : $"with {then} coins instead of {now}";
    }

    string? CoinsIn(string file)
    {
        var key = DataSet.GetSaveKey(DataSetInstallType.Single, typeof(InventoryData), persistenceID: null, installKey: null);
        return SaveStore.Local.Load<InventoryData?>(key, file, null)?.GetItemCount(_coinKey).FormatNumber(isShort: false, decimalPlaces: 0);
    }
}

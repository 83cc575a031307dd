namespace Blastrix;

/// <summary>Lists the titles and lets the player select one that they have reached.</summary>
public class State_TitlePanel : MonoStateComponent
{
    [Authored] Transform _contentParent;
    [Authored] TitleElement _titleElementBlueprint;
    /// <summary>Shows the selected title.</summary>
    [Authored] Image? _titleIcon;
    readonly List<TitleElement> _titleElements = [];
    IBadgesController _badgesController = null!;
    DS_PlayerDBPersistent _playerDBPersistent = null!;

    protected override void OnGetData()
    {
        _badgesController = GlobalServices.GetService<IBadgesController>();
        _playerDBPersistent = GlobalDataSets.GetDataSet<DS_PlayerDBPersistent>();
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        _badgesController.EvaluateTitles();
        PopulateTitles();
        _playerDBPersistent.SelectedTitleIndex.onValueChanged += OnSelectedTitleChanged;
        _playerDBPersistent.CurrentTitleIndex.onValueChanged += OnCurrentTitleChanged;
        UntilExit(() =>
        {
            _playerDBPersistent.SelectedTitleIndex.onValueChanged -= OnSelectedTitleChanged;
            _playerDBPersistent.CurrentTitleIndex.onValueChanged -= OnCurrentTitleChanged;
            ClearTitles();
        });
    }

    void PopulateTitles()
    {
        ClearTitles();
        var (current, selected) = (_badgesController.GetCurrentTitleIndex(), _badgesController.GetSelectedTitleIndex());
        foreach (var (index, title) in _badgesController.PlayerTitles.Index())
        {
            // The entry for no title has no icon.
            if (title.Icon is null) continue;
            var element = Objects.Clone(_titleElementBlueprint.sceneObject, _contentParent).GetComponent<TitleElement>()!;
            element.Configure(title, index, current >= index, selected == index, OnTitleClicked);
            _titleElements.Add(element);
        }
        UpdateSelection(selected);
    }

    void ClearTitles()
    {
        foreach (var element in _titleElements) Objects.Destroy(element.sceneObject);
        _titleElements.Clear();
    }

    void OnSelectedTitleChanged(int old, int selected) => UpdateSelection(selected);

    void OnCurrentTitleChanged(int old, int current)
    {
        foreach (var element in _titleElements) element.SetUnlocked(current >= element.Index);
    }

    void UpdateSelection(int selectedIndex)
    {
        var title = selectedIndex > 0 ? _badgesController.PlayerTitles.ElementAtOrDefault(selectedIndex) : null;
        if (_titleIcon is not null) (_titleIcon.enabled, _titleIcon.Sprite) = (title is not null, title?.Icon);
        foreach (var element in _titleElements) element.SetSelected(element.Index == selectedIndex);
    }

    void OnTitleClicked(int titleIndex)
    {
        if (titleIndex <= _badgesController.GetCurrentTitleIndex()) _badgesController.SetSelectedTitleIndex(titleIndex);
    }
}

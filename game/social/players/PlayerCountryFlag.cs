using Engine;

namespace Blastrix;

/// <summary>Shows the flag of a player's country, as an image or in the world. If the country is unknown, the last flag stays.</summary>
public class PlayerCountryFlag : PlayerInfoDisplayBase
{
    [Authored] Image? _image;
    [Authored] SpriteRenderer? _spriteRenderer;
    DS_CountryItem? _countryItem;

    protected override void WhenDestroyed()
    {
        base.WhenDestroyed();
        ReleaseFlag();
    }

    protected override void UpdateDisplay()
    {
        ReleaseFlag();
        if (!InventoryRepresentationKeeper.GlobalSingle.KnownItemMinimizedKeys.TryGetValue(_playerInformation!.CountryKey, out var country))
            return;
        _countryItem = country.GetDataSet<DS_CountryItem>();
        LoadAndSetImage(_countryItem).Forget(this);
    }

    void ReleaseFlag()
    {
        _countryItem?.Flag.RequestRelease(this, null);
        _countryItem = null;
    }

    async Task LoadAndSetImage(DS_CountryItem country)
    {
        var flag = await country.Flag.RequestAsset(this, null);
        // In the meantime, it may show another player or have been destroyed.
        if (flag is null || country != _countryItem) return;
        if (_image is not null) _image.Sprite = flag;
        else _spriteRenderer?.Sprite = flag;
    }
}

public class UserPlayerCountryFlag : PlayerCountryFlag
{
    protected override void WhenStarted() => RequestInitialize();
    protected override void OnReady() => _playerInformation = _playerDBPersistent!.PlayerInformation;
}

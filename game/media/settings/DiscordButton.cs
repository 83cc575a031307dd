namespace Blastrix;

/// <summary>Makes the button on its object open the link to the community's chat. Hidden if there is no link.</summary>
public class DiscordButton : Component
{
    [Authored] string _discordInviteUrl = "";
    Button? _discordButton;

    protected override void WhenStarted()
    {
        _discordButton = GetComponent<Button>()!;
        _discordButton.Clicked += OpenDiscordInvite;
    }

    protected override void WhenCreated()
    {
        if (_discordInviteUrl.Length == 0) sceneObject.SetActive(false);
    }

    protected override void WhenDestroyed() => _discordButton?.Clicked -= OpenDiscordInvite;

    void OpenDiscordInvite() => Browser.Open(_discordInviteUrl);
}

/*
 * Fills the bonus bank row of the season popup with the season's texts and look. Initialize stores
 * the popup that the other methods read, so it must run first; it writes the parts that Refresh
 * leaves alone and then calls Refresh. Refresh works out the rest from the record's points and
 * pass, so it must run again when either changes.
 */
namespace RibbonRoom;

/// <summary>The last row: gems that pass holders fill up once all phases are done.</summary>
public sealed class SeasonPassBank : Component
{
    public Picture BankImage = null!;
    public Picture BankBackground = null!;
    public Label BankTitleText = null!;
    public Label BankDescription = null!;
    public Label BankGemCount = null!;
    public Label BankMaxText = null!;
    public Figure LockIcon = null!;

    private SeasonPassUIController _popup = null!;

    public void Initialize(SeasonPassUIController popup)
    {
        _popup = popup;
        var look = popup.Look;
        (BankImage.Sprite, BankBackground.Sprite) = (look.BonusBankIcon, look.PaidPhaseBackground);
        (BankTitleText.Text, BankTitleText.Color) = (popup.Season.Text("season_pass_bank_title"), look.BankTitleTextColor);
        BankMaxText.Text = popup.Season.Text("season_pass_max_gem_desc").Replace("[1]", $"{popup.Rules.BonusBankTotalGem}");
        (BankMaxText.Color, BankDescription.Color, BankGemCount.Color) = (
            look.BankMaxTextColor,
            look.BankDescriptionColor,
            look.BankGemCountColor
        );
        Refresh();
    }

    public void Refresh()
    {
        int points = _popup.Record.Point;
        // Two choices give four keys: a pass holder with all phases done gets
        // "season_pass_bank_desc_enabled_paid", a player with neither gets
        // "season_pass_bank_desc".
        string key = _popup.Rules.IsAllPhasesCompleted(points) ? "season_pass_bank_desc_enabled" : "season_pass_bank_desc";
        BankDescription.Text = _popup
            .Season.Text(_popup.Record.IsPaid ? key + "_paid" : key)
            .Replace("[2]", $"{_popup.Rules.BonusBankPerPhasePoint}")
            .Replace("[3]", $"{_popup.Rules.BonusBankPhaseGainedGem}");
        BankGemCount.Text = $"{_popup.Rules.FindBonusBankGemAmount(points)}";
        // A pass alone does not hide the lock: it stays while the popup is locked, so that Unlock
        // still has it to open.
        LockIcon.Node.SetActive(!_popup.Record.IsPaid || _popup.IsLocked);
    }

    public void BonusBankClick()
    {
        if (!_popup.Record.IsPaid)
        {
            _popup.GoldPassActivateClicked();
            return;
        }
        SoundRaiser.RaiseButtonPress();
        MasterController.Instance.CommonFactoryService.WarningTextFactory.Throw(
            BankImage.Node.WorldPosition,
            _popup.Season.Text("season_pass_bonus_bank_dialog")
        );
    }

    public async Task Unlock()
    {
        await LockIcon.PlayOnce("open");
        // Hides the lock only if the popup's IsLocked is false by the time the clip ends.
        Refresh();
    }
}

namespace RibbonRoom;

// The end of a season: rewards, the last chance for players without a pass, the bank, and on to the next.
public sealed partial class SeasonPassGenericPopup
{
    /// <summary>Behind every way out: the buttons, the back key and a tap beside the popup.</summary>
    public void CloseClicked()
    {
        switch (_type)
        {
            case SeasonPassGenericContent.CLAIM_REWARDS:
            case SeasonPassGenericContent.FINISH:
            case SeasonPassGenericContent.BONUS_BANK_FINISH:
                PayAndMoveOn();
                break;
            case SeasonPassGenericContent.GOLD_PASS_PURCHASE:
                LeaveOffer();
                break;
            case SeasonPassGenericContent.START:
                PopupManager.DismissPopupPreventAutoPopup(this);
                SeasonPassUIController.Open(Season);
                break;
            case SeasonPassGenericContent.LAST_CHANCE:
                CommonLastChancePopup.Open(
                    $"season_pass_last_chance_{Record.ID}",
                    this,
                    Season.KeyOf("season_pass_last_chance_confirm"),
                    Season.KeyOf("season_pass_last_chance_confirm_desc")
                );
                break;
        }
    }

    public override void ClosePopupClick() => CloseClicked();

    public override bool IsLostByGivingUp => true;

    /// <summary>The player lets the last chance pass.</summary>
    public override void GiveUp()
    {
        Record.Removed = true;
        EventBusRaiser.SaveBoard();
        Leave();
    }

    private void PayAndMoveOn()
    {
        // Asked before the payment, which is what ends the chance.
        var (hasLastChance, gems) = (Season.HasLastChance, Season.BankGems);
        SeasonPassHandler.Current?.ShowLater(Season.PayOut());
        EventBusRaiser.SaveBoard();
        if (gems > 0 && _type != SeasonPassGenericContent.BONUS_BANK_FINISH)
            GoOn(SeasonPassGenericContent.BONUS_BANK_FINISH);
        else if (hasLastChance)
            GoOn(SeasonPassGenericContent.LAST_CHANCE);
        else
            Leave();
    }

    private void GoOn(SeasonPassGenericContent next)
    {
        PopupManager.DismissPopupPreventAutoPopup(this);
        Open(Season, next);
    }

    /// <summary>What was paid flies first; the next season and other popups have their turn after it.</summary>
    private void Leave() => PopupManager.DismissPopup(this, new() { PreventAutoPopup = SeasonPassHandler.Current?.HasPayments == true });
}

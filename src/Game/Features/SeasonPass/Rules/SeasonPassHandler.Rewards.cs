namespace RibbonRoom;

// Rewards are in the record as they are claimed; they fly to their places when the season's popups have closed.
public sealed partial class SeasonPassHandler
{
    private readonly List<GrantedRewards> _payments = [];

    public void ShowLater(GrantedRewards payment)
    {
        if (payment.Prizes.Count > 0)
            _payments.Add(payment);
    }

    /// <summary>As soon as the player looks on.</summary>
    public void FlyPayments()
    {
        if (_payments.Count == 0 || !PlayerActivity.IsFree)
            return;
        var all = GrantedRewards.Join(_payments);
        _payments.Clear();
        all.Fly();
    }
}

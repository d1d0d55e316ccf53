namespace RibbonRoom;

/// <summary>Every round after the first has an invitation of its own.</summary>
public sealed class HatTrickPopup : EnergyEventPopup
{
    private bool IsNextRound => State == EventState.StartTime && !((HatTrickHandler)Handler).IsFirstCycle();

    protected override string StateName => IsNextRound ? "start_cycle" : base.StateName;

    protected override void StartPopup()
    {
        base.StartPopup();
        if (!IsNextRound)
            return;
        TitleText?.Text = Handler.Text("key_start_sentence_loop");
        Say(Handler.Text("key_start_sentence_loop_info"));
    }
}

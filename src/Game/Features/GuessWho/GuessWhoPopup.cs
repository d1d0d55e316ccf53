namespace VevazAzovaz.RecurringEvents;

/// <summary>All that is said around a case.</summary>
public sealed class GuessWhoPopup : EnergyEventPopup
{
    protected override string GetLockedText() => Handler.Text("key_unlocksatlevel");

    protected override string GetFinishText(bool hasWon) => Handler.Text(hasWon ? "key_finish_completed_sentence" : "key_finish_sentence");
}

namespace Tavrel;

/// <summary>What the game reports to analytics.</summary>
public static partial class FirebaseEvent
{
    public record struct EnergyGet(BoardEntity BoardEntity, int Amount, string Trigger) : IEvent;
    public record struct GemGet(BoardEntity BoardEntity, int Amount, string Trigger) : IEvent;
    public record struct CoinGet(BoardEntity BoardEntity, int Amount, string Trigger) : IEvent;
    public record struct FeatureCurrencyGet(int ID, int ProgressPoint, string Trigger) : IEvent;
    public record struct SessionStartFunnel(GameSessionStatus Status, int StatusRank, GameStatusState State, long StepDurationMs) : IEvent;
}

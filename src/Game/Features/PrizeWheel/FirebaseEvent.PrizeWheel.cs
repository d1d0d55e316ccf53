/*
 * Carries a spin's reward name and index to event listeners.
 */
namespace Tavrel;

public static partial class FirebaseEvent
{
    public record struct JackpotEnter(string Reward, int Index, BoardEntity BoardEntity) : IEvent;
}

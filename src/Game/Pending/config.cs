namespace Tavrel
{
    
}
